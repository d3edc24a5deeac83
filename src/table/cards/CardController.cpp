#include "table/cards/CardController.hpp"

#include "app/SoundManager.hpp"
#include "engine/painter.hpp"
#include "table/cards/CardParametresCashe.hpp"
#include "table/tutorial/TutorialController.hpp"

namespace cribbage {
using engine::Ease;
REGISTER(CardController)

void CardController::Created() {
  xButton->clicked = [this] {
    if (const auto selected = CardSelected) selected(*this);
  };
  xButton->Owner().SetActive(false);
}

void CardController::SetCard(Ptr<PlayingCard> shown) {
  card = std::move(shown);
  ShowSide();
}
void CardController::ShowSide() {
  const bool down = card->currentState == CardState::FaceDown;
  face->card = CardParametresCashe::FaceSprite(card->Identifier());
  face->golden = card->isGolden;
  face->Owner().yaw = down ? 180 : 0;
  if (down) CardSelected = {};
}
void CardController::RevealCard() {
  if (card->currentState == CardState::FaceUp) return;
  card->currentState = CardState::FaceUp;
  ShowSide();
}
void CardController::TurnOver(double seconds) {
  const float before = face->Owner().yaw;
  card->currentState == CardState::FaceUp ? HideCard() : RevealCard();
  const float after = std::exchange(face->Owner().yaw, before);
  engine::Yaw(face->Owner(), after, seconds).Eased(Ease::InOutSine);
}
void CardController::Leave(Vec to, double seconds) {
  card = nullptr;
  CardSelected = {};
  StopAllRoutines();
  Owner().MoveTo(0);
  engine::Move(Owner(), to, seconds).Eased(Ease::InOut);
  engine::Fade(Owner(), 0, seconds * .6).After(seconds * .4).Then([this] { Destroy(); });
}
void CardController::HideCard() {
  card->currentState = CardState::FaceDown;
  ShowSide();
}

engine::Routine CardController::AnimatedFlip() {
  SoundManager::PlaySound(flipSoundName);
  const bool down = card->currentState == CardState::FaceUp;
  card->currentState = down ? CardState::FaceDown : CardState::FaceUp;
  if (down) CardSelected = {};
  Object& turning = face->Owner();
  engine::Yaw(turning, 90, .25).Eased(Ease::OutExpo);
  co_await engine::Seconds(.25);
  engine::Yaw(turning, down ? 180 : 0, .25).Eased(Ease::OutExpo);
}

void CardController::ShowLook() {
  face->look = selected ? CardLook::Dimmed : dragging ? CardLook::Lifted : scored ? CardLook::Scored : CardLook::Plain;
  face->next = hilightOnHover && dragging;
}
void CardController::SetSelected(bool on) {
  selected = on;
  ShowLook();
}
void CardController::SetScored(bool on) {
  scored = on;
  ShowLook();
}
void CardController::SetHilightOnHover(bool on) {
  hilightOnHover = on;
  ShowLook();
}
// For the hand, which draws these lights below all of its cards.
void CardController::DrawLights(engine::Painter& painter) const {
  const bool glows = hilightOnHover && !dragging;
  if (!glows && hint <= 0) return;
  const float zoom = engine::TheScreen().Zoom();
  painter.At(engine::Transform{{zoom, 0}, {0, zoom}, {}} * face->Owner().ToScreen(), 1);
  const Vec size = face->Owner().Size();
  if (glows) CardPicture::DrawGlow(painter, size);
  CardPicture::DrawHint(painter, size, hint);
}

void CardController::SetScale(float scale) {
  defaultScale = scale;
  Owner().scale = scale * (dragging ? dragScale : 1);
}

// Grows into the hand that takes it, and straightens.
void CardController::SetDragging(bool on) {
  if (std::exchange(dragging, on) == on) return;
  engine::Scale(Owner(), defaultScale * (on ? dragScale : 1), .12);
  if (on) engine::Turn(Owner(), 0, .12);
  ShowLook();
  if (isButtonActive) ShowXButton(!on);
  if (on && TutorialController::IsGuidedTutorial() && !TutorialController::IsFinish()) onTutorialSelected(*this);
}
void CardController::SetButtonActive(bool on) {
  isButtonActive = on;
  ShowXButton(on);
}
void CardController::ShowXButton(bool on) {
  inCribBoard = on;
  if (TutorialController::IsFinish()) xButton->Owner().SetActive(on);
}

bool CardController::Pointer(const engine::PointerEvent& event) {
  // Drags go on to the table.
  if (event.kind == engine::PointerEvent::Click) Tapped();
  return event.kind == engine::PointerEvent::Down || event.kind == engine::PointerEvent::Click;
}
void CardController::Tapped() {
  if (IsDisabled || !CardSelected) return;
  onTutorialSelected(*this);
  if (inCribBoard && !TutorialController::IsFinish()) return;
  if (const auto selected = CardSelected) selected(*this);
}

engine::Routine CardController::TellAfter(double seconds, Completion completion) {
  co_await engine::Seconds(seconds);
  completion(*this);
}
void CardController::CompleteAfter(double seconds, Completion completion) {
  if (completion) StartRoutine(TellAfter(seconds, std::move(completion)));
}
void CardController::AnimateToRotation(float degrees, double seconds, Completion completion) {
  engine::Turn(Owner(), degrees, seconds).Eased(Ease::OutExpo);
  CompleteAfter(seconds, std::move(completion));
}
void CardController::AnimateToPosition(Vec position, double seconds, Completion completion) {
  // A card marked as the best for the crib glides, so that the mark is seen.
  if (isSlowlyDiscardAnimationEnabled)
    engine::Move(Owner(), position, .25).Eased(Ease::InOut);
  else
    engine::Move(Owner(), position, seconds).Eased(Ease::OutExpo);
  CompleteAfter(seconds, std::move(completion));
}
void CardController::AnimateToScale(float scale, double seconds, Completion completion) {
  engine::Scale(Owner(), scale, seconds).Eased(Ease::OutExpo);
  CompleteAfter(seconds, std::move(completion));
}

void CardController::BringToFront() {
  if (auto* parent = Owner().Parent()) Owner().MoveTo(parent->Children().size());
}
void CardController::PlayMoveSound() const {
  if (!moveSoundName.empty()) SoundManager::PlaySound(moveSoundName);
}
}
