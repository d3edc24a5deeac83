#pragma once
#include "engine/particles.hpp"
#include "table/cards/CardController.hpp"

namespace cribbage {
// A card of a golden hand.
class GoldCardController : public CardController {
 public:
  void Reveal();
  void AnimateToPosition(Vec position, double seconds, Completion completion = {}) override;

 private:
  Ref<Object> revealEffects;
  Ref<engine::Particles> motionTrailParticles;
  FIELDS(CardController, revealEffects, motionTrailParticles)
};
}
