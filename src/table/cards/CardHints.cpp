#include "app/AppController.hpp"
#include "table/cards/CardController.hpp"

// How a card says that it is worth a thought.
namespace cribbage {
using engine::Ease;

void CardController::ClearHilightForHint() {
  if (std::exchange(hint, 0.f) > 0) engine::MoveY(face->Owner(), 0, .1);
  SetDiscardCardActive(false);
}

engine::Routine CardController::HandHint(double seconds) {
  Object& lifted = face->Owner();
  engine::Change(*this, hint, 1.f, .1).Eased(Ease::Linear);
  engine::MoveY(lifted, -14, seconds).Eased(Ease::Bounce);
  co_await engine::Seconds(seconds);
  engine::Change(*this, hint, 0.f, .1).Eased(Ease::Linear);
  engine::MoveY(lifted, 0, .1).Eased(Ease::Linear);
  co_await engine::Seconds(.1);
}
void CardController::ShowHandHint(double seconds) {
  if (!handHint.Running() && hint <= 0) handHint = StartRoutine(HandHint(seconds));
}
// What only suggests the card for a moment would take the mark away with it.
void CardController::HilightForHint() {
  handHint.Stop();
  engine::StopTweens(*this);
  hint = 1;
}

// The fewer cards, the higher there is time to jump.
void CardController::StartAnimateCardMoveUp(int cardInHandCount) {
  if (dragging) return;
  const Vec end{0, hint > 0 ? -26.f : 0.f};  // a marked one stays above its neighbours
  engine::Jump(face->Owner(), end, jumpPower, jumpDuration + float(4 - cardInHandCount) * .05f);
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
