#include "goals/Counting.hpp"

#include "core/rules/MugginsGameBoard.hpp"

namespace cribbage {
const std::string* CountedTask::Parameter(const char* name) const {
  const auto found = parameters.find(name);
  return found == parameters.end() ? nullptr : &found->second;
}
bool CountedTask::Has(const char* name, std::string_view value) const {
  const auto* held = Parameter(name);
  return held && *held == value;
}

static int Mugs(const GameBoard& board, int seat) {
  const auto& mugs = board.properties.mugCounts;
  return seat >= 0 && size_t(seat) < mugs.size() ? mugs[size_t(seat)] : 0;
}
static int OpponentOf(const GameBoard& board) { return board.NextSeat(board.MyPlayerId()); }

static bool ConditionsHold(const CountedTask& task, const GameBoard& board) {
  const int me = board.MyPlayerId();
  if (const auto* lead = task.Parameter("minPoints");
      lead && board.GetCurrentScoreForPlayer(me) - board.GetCurrentScoreForPlayer(OpponentOf(board)) < std::stoi(*lead))
    return false;
  if (const auto* seconds = task.Parameter("maxDuration"); seconds && board.ElapsedTime > std::stof(*seconds))
    return false;
  if (const auto* mugs = task.Parameter("mugCount");
      mugs && board.configuration.muggins && Mugs(board, me) > std::stoi(*mugs))
    return false;
  if (!task.Parameter("target")) return true;
  return board.IsDoubleSkunk() ? task.Has("target", "skunk") || task.Has("target", "doubleSkunk")
                               : board.IsSkunk() && task.Has("target", "skunk");
}
static TaskProgress Games(const CountedTask& task, const GameBoard& board, bool mustWin) {
  if (!board.IsGameOver() || !task.Matches(board)) return {};
  if ((board.iWon() || !mustWin) && ConditionsHold(task, board))
    return {.added = !mustWin ? 1 : board.IsDoubleSkunk() ? 3 : board.IsSkunk() ? 2 : 1};
  return {.resets = task.Has("type", "sequential")};
}

// Null: any; otherwise one of two words.
static bool Allows(const std::string* wish, std::string_view word) { return !wish || *wish == word; }
static bool EarnsPoints(const CountedTask& task, const ScoredMove& move) {
  const auto *type = task.Parameter("type"), *target = task.Parameter("target");
  if (const auto* count = dynamic_cast<const CountMove*>(&move)) {
    const bool isMug = dynamic_cast<const MugMove*>(count);
    return (Allows(type, "count") || (isMug && Allows(type, "mug"))) && Allows(target, count->isCrib ? "crib" : "hand");
  }
  const bool isPlay = dynamic_cast<const CardMove*>(&move) || dynamic_cast<const EndRoundMove*>(&move);
  return isPlay && !type && Allows(target, "play");
}
static TaskProgress Points(const CountedTask& task, const GameBoard& board, const Move* move) {
  if (!task.Matches(board)) return {};
  TaskProgress progress;
  const auto* scored = dynamic_cast<const ScoredMove*>(move);
  if (scored && board.IsMyMove(*scored) && scored->points > 0 && EarnsPoints(task, *scored))
    progress.added = scored->points;
  const bool begins = move && move->type == MoveType::Cut && board.properties.moveCounter == 1;
  progress.resets = task.Has("scope", "singleGame") && (begins || board.IsGameOver());
  return progress;
}

static int ActionsIn(const std::string& wanted, ScoreAction action) {
  if (wanted == "15") return action == ScoreAction::Fifteen;
  if (wanted == "31") return action == ScoreAction::ThirtyOne;
  if (wanted == "Straight") return action >= ScoreAction::SeriesOf3 && action <= ScoreAction::SeriesOf7;
  if (wanted == "Triple") return action == ScoreAction::Triple;
  if (wanted != "Pair") throw std::invalid_argument(wanted);
  return action == ScoreAction::Quad ? 6 : action == ScoreAction::Triple ? 3 : action == ScoreAction::Pair;
}
static TaskProgress Actions(const CountedTask& task, const GameBoard& board, const Move* move) {
  const auto* scored = dynamic_cast<const ScoredMove*>(move);
  if (!scored || !task.Matches(board)) return {};
  const auto* count = move->type == MoveType::Count ? dynamic_cast<const CountMove*>(move) : nullptr;
  if ((task.Has("target", "hand") && (!count || count->isCrib)) ||
      (task.Has("target", "crib") && (!count || !count->isCrib)) ||
      (task.Has("target", "play") && move->type != MoveType::CardPlay))
    return {};
  const std::string wanted = task.Parameter("scoreAction") ? *task.Parameter("scoreAction") : "";
  if (wanted == "Go") return {.added = move->type == MoveType::Go && !board.IsMyMove(*move)};
  TaskProgress progress;
  if (board.IsMyMove(*move))
    for (auto& reason : scored->explanation) progress.added += ActionsIn(wanted, reason->scoreAction);
  return progress;
}

static TaskProgress MugsMade(const CountedTask& task, const GameBoard& board, const Move* move) {
  if (task.gameMode != board.configuration.gameMode) return {};
  if (board.IsGameOver() && task.Has("scope", "singleGame")) return {.resets = true};
  const auto* mug = dynamic_cast<const MugMove*>(move);
  return {.added = mug && board.IsMyMove(*mug) && mug->points != 0 &&
                   Allows(task.Parameter("target"), mug->isCrib ? "crib" : "hand")};
}
static TaskProgress MugsAvoided(const CountedTask& task, const GameBoard& board, const Move* move) {
  if (!task.Has("scope", "game") || task.gameMode != board.configuration.gameMode) return {};
  const bool mugged = move && move->type == MoveType::Mug && !board.IsMyMove(*move);
  return {.added = board.IsGameOver() && Mugs(board, OpponentOf(board)) == 0,
          .resets = mugged && task.Has("type", "sequential")};
}

static TaskProgress Gos(const CountedTask& task, const GameBoard& board, const Move* move) {
  return {.added = task.Matches(board) && move && move->type == MoveType::Go && !board.IsMyMove(*move)};
}
static TaskProgress Won(const CountedTask& task, const GameBoard& board, const Move*) {
  return Games(task, board, true);
}
static TaskProgress Finished(const CountedTask& task, const GameBoard& board, const Move*) {
  return Games(task, board, false);
}
// Power-ups are told by their use, not by a move.
static TaskProgress Powerups(const CountedTask&, const GameBoard&, const Move*) { return {}; }

// All kinds of goals and challenges.
using Counter = TaskProgress (*)(const CountedTask&, const GameBoard&, const Move*);
static const std::map<std::string_view, Counter> kKinds{{"WinGames", Won},
                                                        {"FinishGames", Finished},
                                                        {"EarnPoints", Points},
                                                        {"ScoreAction", Actions},
                                                        {"Mug", MugsMade},
                                                        {"AvoidMug", MugsAvoided},
                                                        {"GO", Gos},
                                                        {"PowerUp", Powerups}};
bool IsCounted(const std::string& type) { return kKinds.contains(type); }
TaskProgress ProgressOf(const CountedTask& task, const GameNotificationMove& shown) {
  const auto kind = kKinds.find(task.type);
  return kind == kKinds.end() ? TaskProgress() : kind->second(task, *shown.gameBoard, shown.move.get());
}
bool CountsPowerup(const CountedTask& task, const std::string& powerup) {
  const auto* target = task.Parameter("target");
  return !target || target->empty() || *target == "Any" || target->find(powerup) != target->npos;
}
}
