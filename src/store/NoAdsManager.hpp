#pragma once
#include <string>

namespace cribbage {
// FIXME: nobody can buy the game without advertisements yet.
struct NoAdsManager {
  static bool CheckNoadsPurchase(const std::string&) { return false; }
};
}
