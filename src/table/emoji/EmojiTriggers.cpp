#include "table/emoji/EmojiTriggers.hpp"

#include <charconv>

#include "app/utils/EnumNames.hpp"
#include "base/log.hpp"
#include "core/rules/CountMove.hpp"
#include "core/rules/Moves.hpp"

namespace cribbage {
EmojiTriggerType EmojiTriggerDescription::TypeEnum() const {
  return ParseAnyCase<EmojiTriggerType>(Type).value_or(EmojiTriggerType::Unknown);
}
void EmojiTriggerDescription::Fields(Archive& a) {
  a("Type", Type), a("IsNegative", IsNegative), a("Probability", Probability), a("Extra", Extra);
}

static bool IsCribCount(const Move& move) {
  const auto* count = dynamic_cast<const CountMove*>(&move);
  return count && count->isCrib;
}
void EmojiTrigger::Fire(const GameBoard& board, const Move& move) {
  handler(move.player == board.MyPlayerId(), IsCribCount(move));
}

static const ScoredMove* Scored(const Move& move, EnumMoveType filter) {
  const auto* scored = dynamic_cast<const ScoredMove*>(&move);
  const bool isCount = dynamic_cast<const CountMove*>(&move), isPlay = move.type == MoveType::CardPlay;
  const bool passes = filter == EnumMoveType::None || (filter == EnumMoveType::Play && isPlay) ||
                      (filter == EnumMoveType::Crib && IsCribCount(move)) ||
                      (filter == EnumMoveType::Hand && isCount && !IsCribCount(move));
  return passes ? scored : nullptr;
}
static bool Holds(const ScoredMove& move, ScoreAction action) {
  return std::any_of(move.explanation.begin(), move.explanation.end(),
                     [&](auto& part) { return part->scoreAction == action; });
}

struct WinGameTriggerController : EmojiTrigger {
  using EmojiTrigger::EmojiTrigger;
  void OnMove(const GameBoard& board, const Move&) override {
    if (board.IsGameOver()) handler(board.GetWinner() == board.MyPlayerId(), false);
  }
};

struct EarnPointsTriggerController : EmojiTrigger {
  EarnPointsTriggerController(Handler handler, EnumMoveType filter, int target, bool inRound)
      : EmojiTrigger(std::move(handler)), filter(filter), target(target), inRound(inRound) {}
  void OnMove(const GameBoard& board, const Move& move) override {
    const auto* scored = Scored(move, filter);
    int& amount = amounts[move.player];
    if (!scored || amount >= target) return;
    amount += scored->points;
    if (amount >= target) Fire(board, move);
    if (!inRound) amounts.clear();
  }
  void OnRoundEnded() override { amounts.clear(); }
  const EnumMoveType filter;
  const int target;
  const bool inRound;
  std::map<int, int> amounts;  // by seat
};

struct MakeScoreActionTriggerController : EmojiTrigger {
  MakeScoreActionTriggerController(Handler handler, EnumMoveType filter, ScoreAction action)
      : EmojiTrigger(std::move(handler)), filter(filter), action(action) {}
  void OnMove(const GameBoard& board, const Move& move) override {
    if (const auto* scored = Scored(move, filter); scored && Holds(*scored, action)) Fire(board, move);
  }
  const EnumMoveType filter;
  const ScoreAction action;
};

// A 31 right after one's own go.
struct Go31TriggerController : EmojiTrigger {
  using EmojiTrigger::EmojiTrigger;
  void OnMove(const GameBoard& board, const Move& move) override {
    const auto* scored = Scored(move, EnumMoveType::None);
    if (!scored) return;
    const bool saidGo = justPlayedGo.erase(move.player) > 0;
    if (move.type == MoveType::Go) justPlayedGo.insert(move.player);
    if (move.type == MoveType::CardPlay && saidGo && Holds(*scored, ScoreAction::ThirtyOne)) Fire(board, move);
  }
  std::set<int> justPlayedGo;
};

struct OvertakeTriggerController : EmojiTrigger {
  using EmojiTrigger::EmojiTrigger;
  void OnMove(const GameBoard& board, const Move& move) override {
    const auto* scored = Scored(move, EnumMoveType::None);
    if (!scored || move.player < 0 || move.player > 1) return;
    const int other = board.GetCurrentScoreForPlayer(1 - move.player), before = scored->previousScore;
    if (other >= before && other < before + scored->points) handler(move.player == board.MyPlayerId(), false);
  }
};

// A 6 or 9 that closes the run on a 7 and an 8.
struct Trap789TriggerController : EmojiTrigger {
  using EmojiTrigger::EmojiTrigger;
  void OnMove(const GameBoard& board, const Move& move) override {
    if (move.type != MoveType::CardPlay || board.discardPile->Count() != 3) return;
    const auto rank = [&](int i) { return board.discardPile->Item(i)->rank; };
    const bool trap =
        std::min(rank(0), rank(1)) == 7 && std::max(rank(0), rank(1)) == 8 && (rank(2) == 6 || rank(2) == 9);
    if (trap) handler(move.player == board.MyPlayerId(), false);
  }
};

static std::unique_ptr<EmojiTrigger> CreateByParsingExtraParams(EmojiTriggerType type, const std::string& extra,
                                                                EmojiTrigger::Handler handler) {
  const bool wantsAction = type == EmojiTriggerType::ScoreAction;
  const char* name = wantsAction ? "MakeScoreActionTriggerController" : "EarnPointsTriggerController";
  const auto colon = extra.find(':');
  if (colon == extra.npos || extra.find(':', colon + 1) != extra.npos) {
    LogError("Could not parse {} extra parameters: {}", name, extra);
    return nullptr;
  }
  const auto filter = ParseAnyCase<EnumMoveType>(extra.substr(0, colon)).value_or(EnumMoveType::None);
  const auto goal = extra.substr(colon + 1);
  if (wantsAction) {
    const auto action = ParseAnyCase<ScoreAction>(goal).value_or(ScoreAction::None);
    if (action != ScoreAction::None)
      return std::make_unique<MakeScoreActionTriggerController>(std::move(handler), filter, action);
    LogError("Unexpected {} target score action: None ({})", name, goal);
    return nullptr;
  }
  int points = 0;
  std::from_chars(goal.data(), goal.data() + goal.size(), points);
  if (points > 0)
    return std::make_unique<EarnPointsTriggerController>(std::move(handler), filter, points,
                                                         type == EmojiTriggerType::EarnRoundPoints);
  LogError("Unexpected {} target score: {} ({})", name, points, goal);
  return nullptr;
}

std::unique_ptr<EmojiTrigger> EmojiTrigger::Create(const EmojiTriggerDescription& description, Handler handler) {
  switch (const auto type = description.TypeEnum()) {
    case EmojiTriggerType::Unknown: return nullptr;
    case EmojiTriggerType::WinGame: return std::make_unique<WinGameTriggerController>(std::move(handler));
    case EmojiTriggerType::Go31: return std::make_unique<Go31TriggerController>(std::move(handler));
    case EmojiTriggerType::Overtake: return std::make_unique<OvertakeTriggerController>(std::move(handler));
    case EmojiTriggerType::Trap789: return std::make_unique<Trap789TriggerController>(std::move(handler));
    case EmojiTriggerType::EarnRoundPoints:
    case EmojiTriggerType::EarnMovePoints:
    case EmojiTriggerType::ScoreAction: return CreateByParsingExtraParams(type, description.Extra, std::move(handler));
  }
  return nullptr;
}
}
