#pragma once
#include "table/cards/CardController.hpp"
#include "table/tutorial/TutorialPieces.hpp"

namespace cribbage {
class GuidedTutorialController;

// What the player is to do in a step, with a hand that points at it. Ends with everything it has begun.
class GuidedTutorialStepBase : public engine::Living {
 public:
  explicit GuidedTutorialStepBase(GuidedTutorialController& guide) : guidedTutorialController(guide) {}
  virtual ~GuidedTutorialStepBase() { HideHand(); }
  virtual void ShowHint() = 0;
  virtual void FinishHint() { HideHand(); }

 protected:
  void PointAt(Object* target);
  void PointAtCard(std::string_view identifier);
  void HideHand();
  GuidedTutorialController& guidedTutorialController;

 private:
  Ref<TutorialHand> currentHand;
};

// King and queen go to the crib, in either order.
class GuidedTutorialStep_CribKQ : public GuidedTutorialStepBase {
 public:
  using GuidedTutorialStepBase::GuidedTutorialStepBase;
  void ShowHint() override;

 private:
  void CheckToShowTutorialHand(const CardController* card, bool isTwoCardInCrib);
  void SetHandToCard(const char* cardID);
  std::string currentCardString;
};

class GuidedTutorialStep_CribSend : public GuidedTutorialStepBase {
 public:
  using GuidedTutorialStepBase::GuidedTutorialStepBase;
  void ShowHint() override;
  void FinishHint() override;
};

class GuidedTutorialStep_PlayCard : public GuidedTutorialStepBase {
 public:
  GuidedTutorialStep_PlayCard(GuidedTutorialController& guide, std::string cardStringId)
      : GuidedTutorialStepBase(guide), stepCardStringId(std::move(cardStringId)) {}
  void ShowHint() override;

 private:
  std::string stepCardStringId;
};
}
