#include "core/rules/ClassicGameBoard.hpp"

#include <algorithm>

#include "base/random.hpp"
#include "core/rules/GameServices.hpp"

namespace cribbage {
REGISTER_SAVED(ClassicGameBoard)

ClassicGameBoard::ClassicGameBoard(const GameConfiguration& config) : GameBoard(config) {
  Services().OverrideScores(*this);
}

Ptr<Hint> ClassicGameBoard::GetMoveHint() {
  if (stage != GameStage::PlayCards || configuration.difficulty > 1 || currentPlayer != configuration.playerToken ||
      configuration.gameMode == GameMode::Multiplayer)
    return {};
  const auto moves = GetPossibleMoves();
  if (moves.empty()) return {};
  if (moves.size() == 1) return New<Hint>(currentPlayer, moves[0], Reason("Time to Play your last card"));
  for (auto make : {&ClassicGameBoard::Make15Hint, &ClassicGameBoard::Make31Hint, &ClassicGameBoard::MakeSeriesHint,
                    &ClassicGameBoard::MakePairHint})
    if (auto hint = (this->*make)(moves)) return hint;
  return MakeDefaultHint(moves);
}

Ptr<Hint> ClassicGameBoard::HintForTotal(const Moves& moves, int total, Reason reason) const {
  for (auto& move : moves)
    if (currentTotal + move->card->Value() == total) return New<Hint>(currentPlayer, move, reason);
  return {};
}
Ptr<Hint> ClassicGameBoard::Make15Hint(const Moves& moves) const {
  if (currentTotal < 5 || currentTotal > 14) return {};
  return HintForTotal(moves, 15, "Earn 2 Points for reaching 15");
}
Ptr<Hint> ClassicGameBoard::Make31Hint(const Moves& moves) const {
  if (currentTotal < 21 || currentTotal > 30) return {};
  return HintForTotal(moves, 31, "Earn 2 Points for reaching 31");
}

bool ClassicGameBoard::IsSeries(const CardCollection& cards) {
  SmallList<int> ranks;
  for (auto& card : cards) ranks.push_back(card->rank);
  std::sort(ranks.begin(), ranks.end());
  for (size_t i = 1; i < ranks.size(); ++i)
    if (ranks[i] != ranks[i - 1] + 1) return false;
  return ranks.size() >= 3;
}
Ptr<Hint> ClassicGameBoard::MakeSeriesHint(const Moves& moves) const {
  for (auto& move : moves) {
    auto candidate = CardCollection::Get();
    candidate->Add(*discardPile);
    candidate->Add(move->card);
    for (; candidate->Count() >= 3; candidate->DealCardAtIndex(0))
      if (IsSeries(*candidate)) return New<Hint>(currentPlayer, move, fmt::format("Series of {}", candidate->Count()));
  }
  return {};
}

Ptr<Hint> ClassicGameBoard::MakePairHint(const Moves& moves) const {
  const auto last = discardPile->LastCard();
  if (currentTotal == 0 || !last) return {};
  int alike = 0;
  while (alike < discardPile->Count() && discardPile->Item(discardPile->Count() - 1 - alike)->rank == last->rank)
    ++alike;
  const Reason reason = alike == 1   ? Reason("Earn 2 Points for a Pair")
                        : alike == 2 ? Reason("Earn 6 Points for Three of a Kind")
                                     : Reason("Earn 12 Points for Four of a Kind");
  for (auto& move : moves)
    if (move->card->rank == last->rank) return New<Hint>(currentPlayer, move, reason);
  return {};
}

Ptr<Hint> ClassicGameBoard::MakeDefaultHint(const Moves& moves) const {
  // From these counts the opponent easily reaches 15 or 31.
  const auto risky = [this](auto& move) {
    const int total = currentTotal + move->card->Value();
    return total == 5 || total == 10 || total == 21 || total == 26;
  };
  auto chosen = std::find_if_not(moves.begin(), moves.end(), risky);
  if (chosen == moves.end()) chosen = moves.begin() + Rng().Range(0, static_cast<int>(moves.size()));
  return New<Hint>(currentPlayer, *chosen,
                   currentTotal == 0 ? Reason("It's usually a bad idea to start with a 5 or 10") : Reason());
}
}
