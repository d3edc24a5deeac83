#include "table/cards/GoldCardController.hpp"

namespace cribbage {
REGISTER(GoldCardController)

void GoldCardController::Reveal() {
  Flip();
  revealEffects->SetActive(true);
}
void GoldCardController::AnimateToPosition(Vec position, double seconds, Completion completion) {
  motionTrailParticles->Play();
  CardController::AnimateToPosition(position, seconds, [completion](CardController& card) {
    static_cast<GoldCardController&>(card).motionTrailParticles->Stop();
    if (completion) completion(card);
  });
}
}
