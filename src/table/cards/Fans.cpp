#include "table/cards/Fans.hpp"

#include "app/SoundManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "table/cards/CardFactory.hpp"
#include "table/cards/GameSceneCheme.hpp"
#include "table/look/CardRow.hpp"

namespace cribbage {
using engine::Ease;
REGISTER(HandController)
REGISTER(CardPlayController)
REGISTER(CribController)

float HandController::PresentDuration(ABTestPredefinedVariable variable, float otherwise) {
  return std::clamp(VariableManager::GetVariable(variable, otherwise), 0.f, 5.f);
}
void HandController::Created() {
  using Variable = ABTestPredefinedVariable;
  zoomPresentDuration = PresentDuration(
      isPlayerHand ? Variable::handPresentCribDurationPlayer : Variable::handPresentCribDurationOpponent,
      zoomPresentDuration);
  if (!isPlayerHand) return;
  const auto& scheme = GameSceneCheme::Get().GetCardSchemeData();
  Owner().place.pos.y = scheme.handPanelY;
  spacing = scheme.cardSpacing;
  cardScale = scheme.cardScale;
}
engine::Routine HandController::Zoom(std::function<void()> completion) {
  RearrangeCards();
  const Vec middle = Area().Center();
  for (auto& card : Cards()) {
    const Vec place = card->Owner().place.pos;
    const float scale = card->Owner().scale;
    card->Owner().place.pos = middle;
    card->Owner().scale = 0;
    card->AnimateToPosition(place, zoomPresentDuration);
    card->AnimateToScale(scale, zoomPresentDuration);
  }
  co_await engine::Seconds(zoomPresentDuration);
  if (completion) completion();
}
void HandController::AddCardsWithZoomAnimation(std::function<void()> completion) {
  StartRoutine(Zoom(std::move(completion)));
}

// Pairs and runs are always the last cards of the pile.
static int CardsIn(ScoreAction action, int pile) {
  using enum ScoreAction;
  if (action == Fifteen || action == ThirtyOne) return pile;
  if (action >= Pair && action <= Quad) return 2 + int(action) - int(Pair);
  return action >= SeriesOf3 && action <= SeriesOf7 ? 3 + int(action) - int(SeriesOf3) : 0;
}
void CardPlayController::ShowScored(ScoreAction action) {
  for (int i = 0, first = Count() - CardsIn(action, Count()); i < Count(); ++i)
    if (auto& card = Cards()[size_t(i)]) card->SetScored(i >= first);
}

void CribController::Created() { initialPosition = Owner().place.pos; }

void CribController::ShowOwner(int side) {
  player = side;
  face->ShowPlayer(side == 0);
  whose->text = side == 0 ? "Your crib" : "Their crib";
  if (const auto& back = CardFactory::DefaultCardBack(); !back.empty())
    token->GetInChildren<CardRow>(true)->cards = fmt::format("{0} {0} {0} {0}", back);
}
void CribController::PresentForPlayer(int side) {
  Owner().place.pos = initialPosition;
  ShowOwner(side);
  Animator().Set(side == 0 ? "Trig-CribEnterPlayer" : "Trig-CribEnterOpponent");
}
void CribController::Collapse(std::function<void()> completion) {
  collapseCompletionHandler = std::move(completion);
  // As close together as on the token that takes their place.
  const float closer = token->GetInChildren<CardRow>(true)->spacing / spacing;
  const Vec middle = Area().Center();
  for (auto& card : Cards())
    if (card) card->AnimateToPosition(middle + (card->Owner().place.pos - middle) * closer, .25);
  const auto state = Animator().State();
  if (state != "CribEnterPlayerIdle" && state != "CribEnterOpponentIdle") PresentForPlayer(player);
  Animator().Set(player == 0 ? "Trig-CribExitPlayer" : "Trig-CribExitOpponent");
}
static void CallOnce(std::function<void()>& handler) {
  if (const auto call = std::exchange(handler, {})) call();
}
void CribController::CollapseComplete() {
  Clear();
  CallOnce(collapseCompletionHandler);
}
void CribController::Disappear(std::function<void()> completion) {
  disappearCompletionHandler = std::move(completion);
  Animator().Set("Trig-TokenExit");
}
void CribController::DisappearComplete() { CallOnce(disappearCompletionHandler); }

// Wherever they hang, their middles meet.
Vec CribController::Onto(const Object& target) const {
  return Owner().Position() + target.Bounds().Center() - Owner().Bounds().Center();
}
engine::Routine CribController::MoveTo(Vec position, double seconds, std::function<void()> completion) {
  engine::MoveOnScreen(Owner(), position, seconds).Eased(Ease::OutExpo);
  co_await engine::Seconds(seconds);
  if (completion) completion();
}
void CribController::AnimateMoveToPlayer(const Object& target, std::function<void()> completion) {
  SoundManager::PlaySound("cribMoveToPlayerSide");
  StartRoutine(MoveTo(Onto(target), moveToPlayerDuration, std::move(completion)));
}
void CribController::AnimateMoveToHand(const Object& target, std::function<void()> completion) {
  SoundManager::PlaySound("cribMoveToPlayerHand");
  StartRoutine(MoveTo(Onto(target), moveToHandDuration, std::move(completion)));
}
void CribController::MoveToPlayer(int side, const Object& target) {
  ShowOwner(side);
  Owner().SetPosition(Onto(target));
  if (Animator().State() != "TokenStatic") Animator().Set("Trig-ForceCollapsed");
}
void CribController::ResetToDefaultState() {
  for (auto* trigger : {"Trig-CribEnterPlayer", "Trig-CribEnterOpponent", "Trig-CribExitPlayer",
                        "Trig-CribExitOpponent", "Trig-TokenExit", "Trig-ForceCollapsed"})
    Animator().Reset(trigger);
  Animator().Play("TokenExitStatic");
}
}
