#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no piggy bank yet.
class PiggyBankLobbyDialog : public InertPopup<6> {};
}
