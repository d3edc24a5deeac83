#pragma once
#include <functional>

#include "core/rules/CountMove.hpp"
#include "core/rules/Moves.hpp"
#include "core/rules/PowerupMoves.hpp"

namespace cribbage {
// Scores hands, cribs and the pegging, with a record for each combination: the table shows them one by one.
struct CountingUtilities {
  // The pile holds the pegging sequence with the move's card on top.
  static void CountPlayMove(CardMove& move, const CardCollection& discardPile);

  // What a card makes when it is laid on the first cards of a pile: the longest run (0 for none) and how many cards
  // of its rank it meets.
  static int RunWith(const PlayingCard& card, const CardCollection& pile, int count);
  static int AlikeWith(const PlayingCard& card, const CardCollection& pile, int count);

  // Without a move they only count.
  static int CountHand(CountMove* move, const CardCollection& hand, const Ptr<PlayingCard>& topCard, bool isDealer);
  static int CountCrib(CountMove* move, const CardCollection& crib, const Ptr<PlayingCard>& topCard, bool isDealer);
  static int CountCardsFor4Hand(const CardCollection& cards);
  static int BestOfFourCount(const CardCollection& cards, const Ptr<PlayingCard>& topCard = {});

  // Deals until the filter takes a hand; after very many deals the best hand seen.
  using Filter = std::function<bool(const CardCollection& hand, const Ptr<PlayingCard>& starter)>;
  static Ptr<CardCollection> DealGoldenHand(int dealCount, CardCollection& deck, const Ptr<PlayingCard>& starter,
                                            const Filter& filter);
  static Ptr<GoldenHandMove> CreateGoldenHandMove(int dealCount, Ptr<CardCollection> deck, const Filter& filter);
  static Ptr<GoldenHandPlayMove> CreateGoldenHandPlayMove(int dealCount, const Ptr<PlayingCard>& topCard,
                                                          Ptr<CardCollection> deck, const Filter& filter);

  static Ptr<CardCollection> CreateCardCollection(std::span<const std::string_view> codes);
  static int GetScoreForAction(ScoreAction scoreAction);  // for labels
  static const std::string& GetNameForCard(const PlayingCard& card);
  static ScoreAction ScoreActionForSeriesCount(int count);
};
}
