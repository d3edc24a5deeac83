#pragma once
#include "base/archive.hpp"
#include "core/rules/ScoreAction.hpp"
#include "ui/WaitForDialogResult.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
class CountMove;
class GameBoard;
class GameContainer;

// A combination that was counted.
struct EORMoveData {
  std::string moveCradsId;  // its cards, with commas between them
  ScoreAction scoreAction = ScoreAction::None;
  void Fields(Archive& a) { a("moveCradsId", moveCradsId), a("scoreAction", scoreAction); }
};
struct EORPlayerMoveData {
  static EORPlayerMoveData Of(const CountMove& move);
  std::vector<EORMoveData> movesData;
  void Fields(Archive& a) { a("movesData", movesData); }
};
// The last count of its kind. It stays until the next, across rounds and games.
class CountRecord {
 public:
  constexpr explicit CountRecord(const char* key) : key(key) {}
  std::optional<EORPlayerMoveData> Get() const;
  void Set(const CountMove& move) const;

 private:
  const char* key;
};

// Beside the GameContainer. Explains the counts of its table: keeps what each was made of, and knows how the player
// wants to see them.
class EORScoringController : public Component {
 public:
  static inline Ref<EORScoringController> sharedManager;  // of the current table
  static inline bool AvalibleToShow = true;               // whether the player may be asked
  static bool IsScoringActive() { return bool(sharedManager); }
  static cribbage::GameBoard* GameBoard();

  static constexpr CountRecord PlayerMove{"eor_playerMove"}, OpponentMove{"eor_opponentMove"};
  static constexpr CountRecord CribMove{"eor_cribMove"}, BestMove{"eor_bestMove"};
  static void AddCountMove(const CountMove& move, bool isBest);

  // Whether the player's counts are explained step by step: in games that can do so, to players who want it.
  static bool CanExplain(const cribbage::GameBoard& board);
  static bool DetailedScoringEnabled();
  static void SetDetailedScoringEnabled(bool enabled);
  static void ToogledetailedScoringState(bool state);
  static WaitForDialogResult ShowOptInDialog();  // over at once when there is nothing to ask
  static void ShowDetailedCardCombination(const std::string& cardsCombination);

  static bool FTUEBreakDownSummaryShown();
  static void SetFTUEBreakDownSummaryShown(bool shown);
  static int FTUEBreakDownSummaryGameIndex();  // 0: its tip comes in the scripted first game, 1: in the next
  static void SetFTUEBreakDownSummaryGameIndex(int index);

 private:
  void Created() override;
  static GameContainer* Table();
};
}
