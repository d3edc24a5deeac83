#include "goals/slots/ActionProgression.hpp"

#include "core/rules/CountMove.hpp"
#include "core/rules/Moves.hpp"
#include "goals/slots/ActionProgressDataConvertore.hpp"
#include "goals/slots/ActionProgressLocalization.hpp"

namespace cribbage {
namespace {
enum class Whose { Anybodys, Mine, Opponents };

class MoveActionProgress : public ActionProgression {
 public:
  void CheckProgress(const GameNotificationMove& shown) final {
    const auto* board = shown.gameBoard.get();
    if (board && (data.mode == GameMode::None || data.mode == board->configuration.gameMode))
      SetNewProgress(Progress() + Count(*board, dynamic_cast<const ScoredMove*>(shown.move.get())));
  }

 protected:
  virtual int Count(const GameBoard& board, const ScoredMove* move) const = 0;
  bool CheckOnScoreMove(const GameBoard& board, const ScoredMove* move, Whose whose) const {
    if (!move || (whose != Whose::Anybodys && board.IsMyMove(*move) != (whose == Whose::Mine))) return false;
    if (data.type == EnumMoveType::None) return true;
    if (data.type == EnumMoveType::Play) return move->type == MoveType::CardPlay;
    const auto* count = move->type == MoveType::Count ? dynamic_cast<const CountMove*>(move) : nullptr;
    return count && count->isCrib == (data.type == EnumMoveType::Crib);
  }
};

struct PlayGameActionProgress : MoveActionProgress {
  using Test = bool (*)(const GameBoard&);
  explicit PlayGameActionProgress(Test test) : test(test) {}
  int Count(const GameBoard& board, const ScoredMove*) const override { return board.IsGameOver() && test(board); }
  const Test test;
};
struct EarnPointsActionProgress : MoveActionProgress {
  explicit EarnPointsActionProgress(Whose whose) : whose(whose) {}
  int Count(const GameBoard& board, const ScoredMove* move) const override {
    return CheckOnScoreMove(board, move, whose) ? move->points : 0;
  }
  const Whose whose;
};
struct ScoreActionProgress : MoveActionProgress {
  explicit ScoreActionProgress(Whose whose) : whose(whose) {}
  bool CheckOnScoreAction(ScoreAction action) const {
    if (data.score == ActionProgressLocalization::STRAIGHT_SCORE)
      return action >= ScoreAction::SeriesOf3 && action <= ScoreAction::SeriesOf7;
    return data.score.empty() || data.score == Name(action);
  }
  int Count(const GameBoard& board, const ScoredMove* move) const override {
    if (!CheckOnScoreMove(board, move, whose)) return 0;
    int amount = 0;
    for (auto& reason : move->explanation) {
      const auto action = reason->scoreAction;
      if (CheckOnScoreAction(action)) amount += action == ScoreAction::Triple ? 3 : action == ScoreAction::Quad ? 6 : 1;
    }
    return amount;
  }
  const Whose whose;
};

Ptr<ActionProgression> MakeCounter(std::string_view action) {
  const std::pair<const char*, PlayGameActionProgress::Test> games[] = {
      {"Play", [](const GameBoard&) { return true; }},
      {"Win", [](const GameBoard& board) { return board.iWon(); }},
      {"Skunk", [](const GameBoard& board) { return board.iWon() && (board.IsSkunk() || board.IsDoubleSkunk()); }},
      {"DpubleSkunk", [](const GameBoard& board) { return board.iWon() && board.IsDoubleSkunk(); }}};
  for (auto& [name, test] : games)
    if (action == name) return New<PlayGameActionProgress>(test);
  constexpr std::pair<std::string_view, Whose> prefixes[] = {
      {"", Whose::Anybodys}, {"Player", Whose::Mine}, {"Opponent", Whose::Opponents}};
  for (auto& [prefix, whose] : prefixes) {
    if (!action.starts_with(prefix)) continue;
    if (action.substr(prefix.size()) == "Points") return New<EarnPointsActionProgress>(whose);
    if (action.substr(prefix.size()) == "Score") return New<ScoreActionProgress>(whose);
  }
  return {};
}
}

Ptr<ActionProgression> ActionProgression::Create(const ActionProgressData& described) {
  auto counter = MakeCounter(described.action);
  if (!counter) return counter;
  counter->data = described;
  counter->data.InitGoal();
  counter->description = ActionProgressLocalization::GetLocalizationDescription(counter->data);
  counter->SetNewProgress(counter->Progress());
  return counter;
}
std::string ActionProgression::GetSavedData() const { return ActionProgressDataConvertore::ConvertToSaveData(data); }
std::string ActionProgression::GetSerializedDataForDebug() const {
  return ToText(data, JsonForm{.names = true, .indent = true});
}
}
