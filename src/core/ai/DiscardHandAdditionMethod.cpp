/*
 * Finds the best two discards out of six cards by trying every pair. Both public entries lead to
 * DiscardCardPair, which has Weigh rate a pair by the crib table and by the count of the four
 * cards kept. Which of the two numbers leads depends on whose crib it is. The chosen pair is
 * returned as card identifiers, and a callback, if given, also receives the numbers behind the
 * choice.
 */
#include "core/ai/DiscardHandAdditionMethod.hpp"

#include "core/ai/CardFormat.hpp"
#include "core/rules/CountingUtilities.hpp"

namespace cribbage {
DiscardHandAdditionMethod::Codes DiscardHandAdditionMethod::GetCardForDiscardCrib(const GameBoard& gameBoard) const {
  const int seat = gameBoard.currentPlayer;
  // The crib belongs to the dealer. The empty callback means that no debug data is gathered.
  return DiscardCardPair(*gameBoard.GetHand(seat), gameBoard.properties.dealer == seat, {});
}

DebugDiscardData DiscardHandAdditionMethod::Weigh(const CardCollection& cards, int first, int second,
                                                  bool isCribPlayer) const {
  DebugDiscardData pair{.cardPairRanks = {cards.Item(first), cards.Item(second)}};
  pair.pairConcatId = CardFormat::FormatCardPairId(cards.Item(first)->rank, cards.Item(second)->rank);
  pair.cribScoreCooficient = GetTableCribValue(pair.pairConcatId, isCribPlayer);
  CardCollection left;
  for (int i = 0; i < 6; ++i)
    if (i != first && i != second) left.Add(cards.Item(i)), pair.leftHandCard.push_back(cards.Item(i)->Identifier());
  // The table holds hundredths, so the count is raised to match: 8 points kept become 800 beside a
  // crib rate of 545.
  pair.scoreLefthandCard = CountingUtilities::CountCardsFor4Hand(left) * 100;
  pair.totalAdditionScore = pair.cribScoreCooficient + (isCribPlayer ? pair.scoreLefthandCard : 0);
  return pair;
}

// For the opponent's crib only the least gift counts; what is kept decides between equals.
static bool IsBetterForOtherCrib(const DebugDiscardData& pair, const DebugDiscardData& best) {
  // A rate of 0 marks a best that no pair has filled yet.
  if (best.cribScoreCooficient == 0 || pair.cribScoreCooficient < best.cribScoreCooficient) return true;
  return pair.cribScoreCooficient == best.cribScoreCooficient && pair.scoreLefthandCard > best.scoreLefthandCard;
}

DiscardHandAdditionMethod::Codes DiscardHandAdditionMethod::DiscardCardPair(const CardCollection& inputCards,
                                                                            bool isCribPlayer,
                                                                            const Callback& debugCallback) const {
  if (inputCards.Count() != 6) throw std::invalid_argument("a discard is chosen from six cards");
  DebugDiscardData best;
  DiscardInfo info;
  for (int i = 0; i < 5; ++i)
    for (int j = i + 1; j < 6; ++j) {
      auto pair = Weigh(inputCards, i, j, isCribPlayer);
      // Copied before the pair may be moved into best, which would leave an emptied entry in the
      // list.
      if (debugCallback) info.debugDiscardDatas.push_back(pair);
      // In the own crib only a greater total replaces the best, so the earlier of two equal pairs
      // stays.
      if (isCribPlayer ? pair.totalAdditionScore > best.totalAdditionScore : IsBetterForOtherCrib(pair, best))
        best = std::move(pair);
    }
  info.bestScoreCount = best.totalAdditionScore;
  info.bestCribCount = best.cribScoreCooficient;
  info.bestHandCount = best.scoreLefthandCard;
  if (debugCallback) debugCallback(info);
  return {best.cardPairRanks[0]->Identifier(), best.cardPairRanks[1]->Identifier()};
}
}
