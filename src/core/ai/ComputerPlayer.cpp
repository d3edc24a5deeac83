#include "core/ai/ComputerPlayer.hpp"

#include "core/ai/CountingMistakes.hpp"
#include "core/ai/DiscardChoice.hpp"
#include "core/ai/GuidedMoves.hpp"
#include "core/ai/PeggingScore.hpp"
#include "core/rules/MugginsGameBoard.hpp"

namespace cribbage {
std::string ComputerPlayer::playerType() const { return fmt::format("Legacy AI {} level", difficultyLevel); }
void ComputerPlayer::SetDifficultyLevel(int level) {
  difficultyLevel = std::clamp(level, MinDifficulty, MaxDifficulty);
  LogDebug("AI Difficulty Level set to {}", difficultyLevel);
}
int ComputerPlayer::GetMistake(int points, int current) { return CountingMistake(difficultyLevel, points, current); }

Ptr<Move> ComputerPlayer::GetBestMove(GameBoard& board) {
  switch (board.stage) {
    case GameStage::Initial: return GetCutMove(board, difficultyLevel);
    case GameStage::CardDeal: return board.GetDealMove();
    case GameStage::Discard: return GetDiscard(board);
    case GameStage::CutDeck: return board.GetCutDeckMove();
    case GameStage::PlayCards: return GetCardPlay(board);
    case GameStage::NoMoves: return board.GetCardPlayEndMove();
    case GameStage::CountCards:
    case GameStage::CountCrib: return board.CountCards(board.currentPlayer, false);
    case GameStage::CountDone:
    case GameStage::Mug:
    case GameStage::MugHand:
    case GameStage::MugCrib:
    case GameStage::GameOver:
    case GameStage::Ended: break;
  }
  LogInfo("No move for {}", Name(board.stage));
  return {};
}

// The strong ones cheat now and then when they would lose the first deal.
Ptr<CutMove> ComputerPlayer::GetCutMove(const GameBoard& board, int level) {
  auto cut = board.GetRandomCutMove();
  if (level < 5 || board.initialCutMoves.empty()) return cut;
  const int rankToBeat = board.initialCutMoves.front()->card->rank;
  if (rankToBeat < 5 || cut->card->rank <= rankToBeat || Rng().Range(0, 100) < 90) return cut;
  return board.GetRandomCutMoveInRange(1, rankToBeat - 1);
}

Ptr<Move> ComputerPlayer::GetDiscard(const GameBoard& board) const {
  const int seat = board.currentPlayer;
  if (auto guided = GuidedMoves::Discard(board)) return guided;
  const auto& hand = *board.GetHand(seat);
  if (hand.Count() < 2) throw std::logic_error("a discard needs two cards");
  DiscardChoice::Cards cards(hand.begin(), hand.end());
  const bool isTwoSeatGame = board.configuration.playerCount == 2;
  CardCollection::Cards withCribCard;
  // A card already laid away is weighed again with the others.
  if (cards.size() <= 5 && isTwoSeatGame && board.cribCards->Count() > 0) {
    withCribCard.assign(cards.begin(), cards.end());
    withCribCard.push_back(board.cribCards->LastCard());
    cards = withCribCard;
  }
  auto [first, second] = DiscardChoice(cards, board.topCard, difficultyLevel, board.cribPlayer == seat).Choose();
  if (second == first) second = first == 0;
  return New<DiscardMove>(seat, cards[first], isTwoSeatGame ? cards[second] : nullptr);
}

Ptr<Move> ComputerPlayer::GetCardPlay(const GameBoard& board) const {
  if (auto guided = GuidedMoves::CardPlay(board)) return guided;
  const auto card = PeggingScore(board, difficultyLevel).BestCard();
  return card ? board.GetMoveForCard(card) : nullptr;
}

Ptr<Move> ComputerPlayerMuggins::GetBestMove(GameBoard& board) {
  auto* muggins = dynamic_cast<MugginsGameBoard*>(&board);
  if (!muggins || !muggins->IsMugStage()) return ComputerPlayer::GetBestMove(board);
  const int missed = board.countMove ? board.countMove->MissedPoints() : 0;
  const double chance = std::min(DifficultyLevel() * .125, .99) * (.5 * missed + .5);
  if (missed > 0 && Rng().Range(0., 1.) < chance) return muggins->GetMugMove();
  return muggins->GetNoMugMove();
}
}
