#include "table/tutorial/GuidedTutorialSteps.hpp"

#include "table/game/GameController.hpp"
#include "table/overlays/DiscardDialogController.hpp"
#include "table/tutorial/GuidedTutorialController.hpp"

namespace cribbage {
void GuidedTutorialStepBase::HideHand() {
  if (currentHand) currentHand->Hide();
  currentHand = nullptr;
}
void GuidedTutorialStepBase::PointAt(Object* target) {
  HideHand();
  if (!target) return;
  currentHand = engine::Make<TutorialHand>(guidedTutorialController.HandPanel());
  currentHand->target = target;
}
void GuidedTutorialStepBase::PointAtCard(std::string_view identifier) {
  for (auto& card : guidedTutorialController.Table().Container().PlayerhandController().Cards())
    if (card && card->CardIdentifier() == identifier) return PointAt(&card->Owner());
}

void GuidedTutorialStep_CribKQ::ShowHint() {
  DiscardDialogController::onSetCardToCribBoard.Add(
      *this, [this](CardController* card, bool full) { CheckToShowTutorialHand(card, full); });
  CardController::onTutorialSelected.Add(*this, [this](CardController& card) {
    if (card.CardIdentifier() == currentCardString) HideHand();
  });
  SetHandToCard("KD");
}
void GuidedTutorialStep_CribKQ::SetHandToCard(const char* cardID) {
  currentCardString = cardID;
  PointAtCard(cardID);
}
void GuidedTutorialStep_CribKQ::CheckToShowTutorialHand(const CardController* card, bool isTwoCardInCrib) {
  if (isTwoCardInCrib) return HideHand();
  if (card) SetHandToCard(card->CardIdentifier() == "KD" ? "QC" : "KD");
}

// The cards stay where they are: only "Send" is left to do.
void GuidedTutorialStep_CribSend::ShowHint() {
  LogInfo("[TUTORIAL] Start GuidedTutorialStep_CribSend");
  auto& table = guidedTutorialController.Table();
  table.DisableMove();
  PointAt(table.Container().Owner().Find("ConfirmButton"));
}
void GuidedTutorialStep_CribSend::FinishHint() {
  guidedTutorialController.Table().EnableMove();
  HideHand();
  LogInfo("[TUTORIAL] Finish GuidedTutorialStep_CribSend");
}

void GuidedTutorialStep_PlayCard::ShowHint() {
  LogInfo("[TUTORIAL] Start GuidedTutorialStep_PlayCard = {}", stepCardStringId);
  CardController::onTutorialSelected.Add(*this, [this](CardController& card) {
    if (card.CardIdentifier() == stepCardStringId) HideHand();
  });
  PointAtCard(stepCardStringId);
}
}
