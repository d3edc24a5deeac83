#pragma once
#include "base/enums.hpp"

namespace services {
ENUMERATION(BackendCode, None, ConnectionError = 2, InvalidParams = 1000, AccountNotFound = 1001,
            AccountAlreadyLinked = 1011, LinkedAccountAlreadyClaimed = 1012, InvalidTicket = 1100,
            LinkedDeviceAlreadyClaimed = 1118, ServiceUnavailable = 1123, LinkedIdentifierAlreadyClaimed = 1184,
            ProfaneDisplayName = 1234, ItemNotFound = 1300, WrongPrice = 1301, InsufficientFunds = 1302,
            AlreadyOwned = 1303, OrderNotFound = 1304, NotAllowed = 1305, NotLinked = 1306, NameNotAvailable = 1307)
}
