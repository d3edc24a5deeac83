#include "table/breakdown/EORScoringController.hpp"

#include "app/AppController.hpp"
#include "backend/AccountSetting.hpp"
#include "cloud/variables/Experiments.hpp"
#include "engine/preferences.hpp"
#include "table/breakdown/EORScoringChoice.hpp"
#include "table/game/GameContainer.hpp"

namespace cribbage {
REGISTER(EORScoringController)
using engine::Preferences;
using Test = ABScoringBreakDown;
static constexpr AccountSetting kDetailed{"eor_detailed_scoring"}, kTipShown{"eor_ftue_panel"};
static constexpr auto kTipIndex = "eor_ftue_summury_index";

EORPlayerMoveData EORPlayerMoveData::Of(const CountMove& move) {
  EORPlayerMoveData record;
  for (auto& combination : move.explanation)
    record.movesData.push_back({combination->Cards->StringRepresentation(), combination->scoreAction});
  return record;
}
std::optional<EORPlayerMoveData> CountRecord::Get() const {
  EORPlayerMoveData record;
  const auto text = Preferences::Text(key);
  if (text.empty() || !FromText(text, record, NamedForm).empty()) return {};
  return record;
}
void CountRecord::Set(const CountMove& move) const {
  Preferences::Set(key, ToText(EORPlayerMoveData::Of(move), NamedForm));
}

void EORScoringController::Created() {
  sharedManager = *this;
  AvalibleToShow = true;
}
GameContainer* EORScoringController::Table() {
  return sharedManager ? sharedManager->Owner().Get<GameContainer>() : nullptr;
}
cribbage::GameBoard* EORScoringController::GameBoard() {
  const auto* table = Table();
  return table ? table->Board() : nullptr;
}

void EORScoringController::AddCountMove(const CountMove& move, bool isBest) {
  if (!IsScoringActive()) return;
  if (isBest)
    BestMove.Set(move);
  else if (move.isCrib)
    CribMove.Set(move);
  else
    (GameBoard()->IsMyMove(move) ? PlayerMove : OpponentMove).Set(move);
}

bool EORScoringController::CanExplain(const cribbage::GameBoard& board) {
  const auto& game = board.configuration;
  return game.gameMode == GameMode::Classic &&
         (AppController::IsActiveGameFirst() || (!game.countCards && !board.IsNetworkGame()));
}
bool EORScoringController::DetailedScoringEnabled() {
  const bool forAll = Test::GetScoringTypeState(ScorintType::DetailedScoringForAllEnable);
  return Test::GetScoringTypeState(ScorintType::DetailedScoringEnable) && kDetailed.Get(forAll) == 1;
}
void EORScoringController::SetDetailedScoringEnabled(bool enabled) {
  if (!Test::GetScoringTypeState(ScorintType::DetailedScoringForAllEnable)) ToogledetailedScoringState(enabled);
}
void EORScoringController::ToogledetailedScoringState(bool state) { kDetailed.Set(state); }

WaitForDialogResult EORScoringController::ShowOptInDialog() {
  const bool asks = Test::GetScoringTypeState(ScorintType::FirstRoundPromptEnable) || AppController::NeedShowTutorial();
  // Where counts can't be explained, the answer would change nothing.
  if (asks && Test::GetScoringTypeState(ScorintType::DetailedScoringEnable) && GameBoard() && CanExplain(*GameBoard()))
    return EORScoringOptInDialog::ShowHowToPlayDialogue();
  WaitForDialogResult over;
  over.Complete();
  return over;
}
void EORScoringController::ShowDetailedCardCombination(const std::string& cardsCombination) {
  if (auto* table = Table()) table->HintCards(CardCollection(cardsCombination));
}

bool EORScoringController::FTUEBreakDownSummaryShown() { return Test::CheckOnABTest() && kTipShown.Get() == 1; }
void EORScoringController::SetFTUEBreakDownSummaryShown(bool shown) { kTipShown.Set(shown); }
int EORScoringController::FTUEBreakDownSummaryGameIndex() { return Preferences::Int(kTipIndex); }
void EORScoringController::SetFTUEBreakDownSummaryGameIndex(int index) { Preferences::Set(kTipIndex, index); }
}
