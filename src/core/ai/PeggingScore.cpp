/*
 * Scores the cards that the current player may lay in the pegging and picks the best, at random
 * among equals. The constructor notes the ranks of the last three cards in the pile, and BestCard
 * has Of score each playable card with rules that grow with the level. Since these ranks are read
 * only once, a new object is needed after each card played.
 */
#include "core/ai/PeggingScore.hpp"

#include "base/random.hpp"

namespace cribbage {
PeggingScore::PeggingScore(const GameBoard& board, int level)
    : board(board), hand(*board.GetHand(board.currentPlayer)), level(level), cardsInPile(board.discardPile->Count()) {
  const auto rankFromEnd = [this](int card) {
    // A missing card gets rank 0, which equals no real rank, so short piles need no checks in
    // Pairs.
    return card > cardsInPile ? 0 : this->board.discardPile->Item(cardsInPile - card)->rank;
  };
  last = rankFromEnd(1), secondLast = rankFromEnd(2), thirdLast = rankFromEnd(3);
}

Ptr<PlayingCard> PeggingScore::BestCard() const {
  SmallList<std::pair<int, PlayingCard*>> playable;
  playable.reserve(4);
  for (auto& card : hand)
    if (board.IsPlayable(*card)) playable.emplace_back(0, card.get());
  // A forced play is returned without scoring, and null means that nothing can be laid.
  if (playable.size() < 2) return playable.empty() ? nullptr : playable[0].second;

  int bestScore = INT_MIN, ties = 0;
  for (auto& [score, card] : playable) {
    score = Of(*card);
    // A new best starts again at 1. This must come before bestScore is raised; scores of 100, 0,
    // 100 give 1, 1, 2.
    ties = score > bestScore ? 1 : ties + (score == bestScore);
    bestScore = std::max(score, bestScore);
  }
  int drawn = ties == 1 ? 0 : Rng().Range(0, ties);
  // The countdown runs only on tied cards: a draw of 1 among 100, 0, 100 skips the first and takes
  // the third.
  const auto isDrawn = [&](auto& scored) { return scored.first == bestScore && drawn-- == 0; };
  return std::ranges::find_if(playable, isDrawn)->second;
}

int PeggingScore::Of(const PlayingCard& card) const {
  const int rank = card.rank, total = board.currentTotal + card.Value();
  int score = total == 15 || total == 31 ? 100 : 0;
  const bool isLead = cardsInPile == 0;
  if (isLead && level >= 5) return score + Lead(card);

  if (level == 6 && cardsInPile == 1) score -= TrapAsSecondCard(rank);
  if (level >= 2 && !isLead) {
    score += Pairs(rank);
    if (level >= 5 && score < 200 && board.currentTotal + 2 * std::min(last, 10) <= 31) score -= 150;
  }
  // From these totals any ten-card makes 15 or 31, or a five does.
  if (level >= 2 && (total == 5 || total == 21 || (total == 26 && level >= 5))) score -= 100;
  if (level <= 3) return score;

  if (cardsInPile >= 2 && MakesRun(rank)) score += 150;
  // A card that scores nothing still gains a little by bringing the total close to 31.
  if (score == 0 && total >= 29) score = 10;
  if (score != 0 || level == 4) return score;
  const int distance = std::abs(rank - last);
  // Only levels 5 and 6 come here. A card one or two ranks from the last invites a run, as a 7 on
  // a 6 does for a 5 or an 8.
  return distance == 1 || distance == 2 ? -50 : 0;
}

int PeggingScore::Lead(const PlayingCard& card) const {
  // Any ten-card would answer a five with fifteen.
  if (card.rank == 5) return -100;
  if (level == 6) {
    if (card.rank == 1) return UnplayedOfRank(1) == 1 ? 50 : 0;
    if (card.rank == 4) return 100;
    if (card.rank == 11) return -50;
  }
  // The second card of a pair can answer the opponent's pair.
  return UnplayedOfRank(card.rank) >= 2 && board.currentTotal + 2 * card.Value() <= 31 ? 100 : 0;
}

// Cards that offer the opponent a run or a fifteen.
int PeggingScore::TrapAsSecondCard(int rank) const {
  switch (board.currentTotal) {
    // A 5 on a 4 makes 9, and a 6 then brings both fifteen and the run 4-5-6. The other cases
    // guard against the same three cards.
    case 4: return rank == 5 || rank == 6 ? 150 : 0;
    case 5:
      // Pairing a five leaves 10 for a ten-card to complete; 300 outweighs the 100 for the pair,
      // unless the next seat has no cards left.
      if (rank == 5) return board.HasPlayedAllCards(board.NextSeat(board.currentPlayer)) ? 0 : 300;
      return rank == 4 || rank == 6 ? 150 : 0;
    case 6: return rank == 4 || rank == 5 ? 150 : 0;
    default: return 0;
  }
}

int PeggingScore::Pairs(int rank) const {
  const int score = last == rank ? 100 : 0;
  if (level < 6 || secondLast != rank) return score;
  // At level 6 a third equal card in a row comes to 200 and a fourth to 1200.
  return score + (thirdLast == rank ? 1100 : 100);
}

bool PeggingScore::MakesRun(int rank) const {
  const auto [low, high] = std::minmax({rank, last, secondLast});
  // Three different ranks within a span of 2 make a run in any order, such as 4, 6, 5. The caller
  // must make sure of two cards in the pile, or the 0 of a missing card would pass as part of 0,
  // 1, 2.
  return high - low == 2 && rank != last && rank != secondLast && last != secondLast;
}

int PeggingScore::UnplayedOfRank(int rank) const {
  int count = 0;
  // Includes the card being weighed, which is not yet marked as played, so 2 means that it has a
  // partner.
  for (int i = 0; i < std::min(hand.Count(), 4); ++i) count += !hand.Item(i)->played && hand.Item(i)->rank == rank;
  return count;
}
}
