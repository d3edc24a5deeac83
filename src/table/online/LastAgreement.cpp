#include "table/online/LastAgreement.hpp"

namespace cribbage {
static constexpr double kShortestRound = 12;                 // seconds
static constexpr double kMostAtOnce = 24, kMostASecond = 2;  // points: a great hand, and how they follow each other
static constexpr double kUntilGivenUp = 25;                  // three missed turns, the first of which had begun

// All cards of this round, whoever holds them; nothing before they are dealt.
static std::string DealtCards(const GameBoard& board) {
  std::vector<std::string> cards;
  for (auto& hand : board.playerHands)
    for (auto& card : *hand) cards.push_back(card->Identifier());
  for (auto& card : *board.cribCards) cards.push_back(card->Identifier());
  std::ranges::sort(cards);
  return cards.size() == 12 ? fmt::format("{}", fmt::join(cards, " ")) : "";
}

// The player's goals and statistics take over what was scored, move by move and in all.
static bool FitsItsScore(const GameBoard& board, int seat) {
  constexpr int64_t kBestHand = 29;
  const auto index = static_cast<size_t>(seat);
  const int64_t most = board.currentScores[index] + kBestHand;  // the last one may lead beyond the last hole
  int64_t ofRound = 0, ofGame = 0;
  bool fits = true;
  const auto add = [&](int64_t& sum, int points) { sum += points, fits &= points >= 0; };
  for (auto& move : board.playMoves) add(ofRound, move->player == seat ? move->points : 0);
  for (auto& move : board.countMoves) add(ofRound, move->player == seat ? move->points : 0);
  for (auto* totals : {&board.totalPlayScores, &board.totalHandScores, &board.totalCribScores})
    add(ofGame, (*totals)[index]);
  return fits && ofRound <= most && ofGame <= most;
}

void LastAgreement::Set(const GameBoard& board, double now) {
  scores.assign(board.currentScores.begin(), board.currentScores.end());
  round = board.currentRound;
  dealt = DealtCards(board);
  at = now;
}

bool LastAgreement::CanLeadTo(const GameBoard& board, int ownSeat, double now) const {
  const double seconds = now - at;
  if (board.isForfeit && board.winner != ownSeat && seconds < kUntilGivenUp) return false;
  if (board.currentRound < round || board.currentRound > round + 1 + seconds / kShortestRound) return false;
  const auto cards = DealtCards(board);
  if (board.currentRound == round && !cards.empty() && !dealt.empty() && cards != dealt) return false;
  for (size_t seat = 0; seat < scores.size(); ++seat) {
    const int grown = board.currentScores[seat] - scores[seat];
    if (grown < 0 || grown > kMostAtOnce + kMostASecond * seconds || !FitsItsScore(board, int(seat))) return false;
  }
  return true;
}
}
