#pragma once
#include "cloud/variables/ABTestPredefinedVariable.hpp"
#include "core/rules/ScoreAction.hpp"
#include "engine/machine.hpp"
#include "table/cards/CardFanController.hpp"
#include "table/look/PlayerProfilePanelInGameController.hpp"

namespace cribbage {
// The cards of a player.
class HandController : public CardFanController {
 public:
  // A served duration in seconds, within what a player can wait for.
  static float PresentDuration(ABTestPredefinedVariable variable, float otherwise);
  float zoomPresentDuration = .5f;
  bool isPlayerHand = false;
  FIELDS(CardFanController, zoomPresentDuration, isPlayerHand)
  // The crib at its count: its cards grow out of the middle of the hand.
  void AddCardsWithZoomAnimation(std::function<void()> completion);

 private:
  void Created() override;
  void Draw(engine::Painter& painter, Vec) override {
    for (auto& card : Cards())
      if (card && !card->IsRaised()) card->DrawLights(painter);
  }
  engine::Routine Zoom(std::function<void()> completion);
};

// The pile of the play: each player's cards lie a little on his side.
class CardPlayController : public CardFanController {
 public:
  Ref<Object> hilight;
  float stagger = 0;
  std::function<bool(const PlayingCard&)> isMine;
  FIELDS(CardFanController, Optional(hilight), stagger)
  void ShowScored(ScoreAction action);  // edges in gold what has just made this; None: nothing
  void ShowDropHilight(bool show) {
    if (hilight) hilight->SetActive(show);
  }

 private:
  Vec ShiftOf(const CardController& card) const override {
    return {0, !isMine ? 0 : isMine(*card.Card()) ? stagger : -stagger};
  }
};

// The crib: cards that gather into a small stack beside their owner.
class CribController : public CardFanController {
 public:
  float moveToPlayerDuration = .5f, moveToHandDuration = .5f;
  Ref<Object> token;
  Ref<PlayerProfilePanelInGameController> face;  // its owner's
  Ref<Label> whose;
  FIELDS(CardFanController, moveToPlayerDuration, moveToHandDuration, token, face, whose,
         &CribController::CollapseComplete, &CribController::DisappearComplete)

  void PresentForPlayer(int side);
  void Collapse(std::function<void()> completion);
  void Disappear(std::function<void()> completion);
  void AnimateMoveToPlayer(const Object& target, std::function<void()> completion);
  void AnimateMoveToHand(const Object& target, std::function<void()> completion);
  void MoveToPlayer(int side, const Object& target);
  void ResetToDefaultState();

 private:
  void Created() override;
  void ShowOwner(int side);
  Vec Onto(const Object& target) const;
  void CollapseComplete();
  void DisappearComplete();
  engine::Routine MoveTo(Vec position, double seconds, std::function<void()> completion);
  engine::Machine& Animator() const { return *Owner().Get<engine::Machine>(); }
  std::function<void()> collapseCompletionHandler, disappearCompletionHandler;
  Vec initialPosition;
  int player = 0;
};
}
