#pragma once
#include "ads/FreeStoreManager.hpp"

namespace cribbage {
// The free store once more, for whoever leaves the shop.
class FreeStoreAfterStoreCloseManager : public FreeStoreManager {
 public:
  bool ShouldPopup() const override { return true; }
  int GetPriority() const override { return 12; }
};
}
