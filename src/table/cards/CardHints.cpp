#include "app/AppController.hpp"
#include "table/cards/CardController.hpp"

// How a card says that it is worth a thought.
namespace cribbage {
using engine::Ease;

void CardController::HilightForHint() { face->next = true; }
void CardController::ClearHilightForHint() { face->next = hilightOnHover; }

engine::Routine CardController::HandHint() {
  hinting = true;
  HilightForHint();
  const Vec rest = Owner().place.pos;
  engine::Move(Owner(), {rest.x, rest.y - 14}, .8).Eased(Ease::Bounce);
  co_await engine::Seconds(.8);
  engine::Move(Owner(), rest, .1);
  co_await engine::Seconds(.1);
  ClearHilightForHint();
  hinting = false;
}
void CardController::ShowHandHint() {
  if (!hinting) StartRoutine(HandHint());
}

void CardController::StartAnimationMoveUpAndGlint(int cardInHandCount) {
  if (dragging || hovering) return;
  Object& jumping = face->Owner();
  engine::Jump(jumping, jumping.place.pos, 36, .35 + (4 - cardInHandCount) * .05);
}

void CardController::SetBestCardForCrib(bool best) {
  isBestForCrib = best;
  if (!best) return;
  movesSlowly = true;
  HilightForHint();
}
void CardController::SetCardDiscarted(bool discarted) {
  movesSlowly = false;
  if (!discarted && isBestForCrib)
    HilightForHint();
  else
    ClearHilightForHint();
}
}
