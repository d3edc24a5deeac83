#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no piggy bank yet.
class PiggyBankCollectDialog : public InertPopup<8> {};
}
