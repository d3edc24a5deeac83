#include "app/AppController.hpp"
#include "table/cards/CardController.hpp"

// How a card says that it is worth a thought.
namespace cribbage {
using engine::Ease;

void CardController::ClearHilightForHint() {
  hint = 0;
  SetDiscardCardActive(false);
}

engine::Routine CardController::HandHint(double seconds) {
  hinting = true;
  Object& lifted = face->Owner();
  const float rest = lifted.place.pos.y;
  engine::Change(*this, hint, 1.f, .1).Eased(Ease::Linear);
  engine::MoveY(lifted, rest - 14, seconds).Eased(Ease::Bounce);
  co_await engine::Seconds(seconds);
  engine::Change(*this, hint, 0.f, .1).Eased(Ease::Linear);
  engine::MoveY(lifted, rest, .1).Eased(Ease::Linear);
  co_await engine::Seconds(.1);
  hinting = false;
}
void CardController::ShowHandHint(double seconds) {
  if (!hinting) StartRoutine(HandHint(seconds));
}

// The fewer cards, the higher there is time to jump.
void CardController::StartAnimateCardMoveUp(int cardInHandCount) {
  if (dragging) return;
  Object& jumping = face->Owner();
  engine::Jump(jumping, {}, jumpPower, jumpDuration + float(4 - cardInHandCount) * .05f);
}
void CardController::StartAnimateCardGlint() {
  if (!dragging) glint.Set();
}
void CardController::StartAnimationMoveUpAndGlint(int cardInHandCount) {
  StartAnimateCardMoveUp(cardInHandCount);
  AppController::RunAfterDelay(delayForBlinkAnimation, [self = Ref(this)] {
    if (self) self->StartAnimateCardGlint();
  });
}

void CardController::SetDiscardCardActive(bool active) {
  Owner().Get<Machine>()->Set("isActiveBlick", active);
  isSlowlyDiscardAnimationEnabled = false;
}
void CardController::SetIsBestCardForCrib(bool best) {
  isBestForCrib = best;
  if (!best) return;
  isSlowlyDiscardAnimationEnabled = true;
  discardBlick.Set();
}
void CardController::SetIsCardDiscarted(bool discarted) {
  const bool waits = !discarted && isBestForCrib;
  if (!waits) return ClearHilightForHint();
  SetDiscardCardActive(true);
  HilightForHint();
}
}
