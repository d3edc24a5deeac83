/*
 * Declares the discard hint together with the records that explain it. The hint owns its table and
 * keeps no state between calls, so a result depends only on the cards, the crib's owner and the
 * table. The debug entry runs the same choice as the normal one and reports it through the
 * callback before returning.
 */
#pragma once
#include <functional>

#include "core/ai/DiscardHandTableShell.hpp"
#include "core/rules/GameBoard.hpp"

namespace cribbage {
// One of the fifteen ways to discard.
struct DebugDiscardData {
  std::array<Ptr<PlayingCard>, 2> cardPairRanks;
  // The key under which the table is asked for this pair.
  std::string pairConcatId;
  // This and the two numbers below are in hundredths of a point.
  int cribScoreCooficient = 0;
  int scoreLefthandCard = 0;
  // Crib rate plus kept hand for the own crib, but the crib rate alone for the opponent's.
  int totalAdditionScore = 0;
  std::vector<std::string> leftHandCard;
};

struct DiscardInfo {
  // The numbers of the chosen pair; the list holds the pairs in the order they were tried.
  int bestScoreCount = 0, bestCribCount = 0, bestHandCount = 0;
  std::vector<DebugDiscardData> debugDiscardDatas;
};

// The discard hint: weighs what six cards keep against what they give to the crib.
class DiscardHandAdditionMethod {
 public:
  using Codes = std::array<std::string, 2>;
  using Callback = std::function<void(const DiscardInfo&)>;
  explicit DiscardHandAdditionMethod(std::unique_ptr<IDiscardTable> discardTable)
      : discardTable(std::move(discardTable)) {}

  Codes GetCardForDiscardCrib(const GameBoard& gameBoard) const;  // for the current seat
  Codes ChoiseCardForDiscardCribDebug(const CardCollection& inputCards, bool isCribPlayer,
                                      const Callback& debugCallback) const {
    return DiscardCardPair(inputCards, isCribPlayer, debugCallback);
  }

 private:
  Codes DiscardCardPair(const CardCollection& inputCards, bool isCribPlayer, const Callback& debugCallback) const;
  DebugDiscardData Weigh(const CardCollection& cards, int first, int second, bool isCribPlayer) const;
  int GetTableCribValue(const std::string& pairId, bool isPlayerCrib) const {
    return isPlayerCrib ? discardTable->GetPlayerPairCribRate(pairId) : discardTable->GetOpponentPairCribRate(pairId);
  }

  std::unique_ptr<IDiscardTable> discardTable;
};
}
