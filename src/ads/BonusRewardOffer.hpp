#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no bonus reward yet.
class BonusRewardOffer : public InertPopup<9> {
 public:
  static inline int GameFinishCount = 0;
  static void SetupOffer() {}
};
}
