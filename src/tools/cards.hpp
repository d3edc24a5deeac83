#pragma once
#include "core/rules/CardCollection.hpp"

namespace tools {
// "5H,10S": every code is checked, and no card comes twice.
cribbage::Ptr<cribbage::CardCollection> ReadCards(const std::string& codes);
}
