#pragma once
#include "services/backend/account.hpp"

namespace services {
// A copy of an offer, whatever the rules say: for testers and tools.
Json GiveOffer(Account& player, const std::string& offer);
}
