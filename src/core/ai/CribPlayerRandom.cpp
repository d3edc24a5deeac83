#include "core/ai/CribPlayerRandom.hpp"

#include <numeric>

#include "base/random.hpp"
#include "core/rules/GameBoard.hpp"

namespace cribbage {
Ptr<Move> CribPlayerRandom::GetBestMove(GameBoard& board) {
  const int seat = PlayerIdOverride.value_or(board.currentPlayer);
  switch (board.stage) {
    case GameStage::Initial: return board.GetRandomCutMove();
    case GameStage::CardDeal: return board.GetDealMove();
    case GameStage::Discard: return GetDiscard(board, seat);
    case GameStage::CutDeck: return board.GetCutDeckMove();
    case GameStage::PlayCards: {
      const auto cards = board.PlayableCards(seat);
      return New<CardMove>(MoveType::CardPlay, seat,
                           cards.at(static_cast<size_t>(Rng().Range(0, static_cast<int>(cards.size())))));
    }
    case GameStage::NoMoves: return board.GetCardPlayEndMove();
    case GameStage::CountCards:
    case GameStage::CountCrib: return board.CountCards(seat, false);
    case GameStage::CountDone: return board.GetRoundCompleteMove(seat);
    case GameStage::Mug:
    case GameStage::MugHand:
    case GameStage::MugCrib:
    case GameStage::GameOver:
    case GameStage::Ended: break;
  }
  logger->Log(fmt::format("Random AI Error, Unhandled game board stage: {}", Name(board.stage)));
  return {};
}

Ptr<Move> CribPlayerRandom::GetDiscard(GameBoard& board, int seat) {
  const auto& hand = *board.GetHand(seat);
  SmallList<int> order(static_cast<size_t>(hand.Count()));
  std::iota(order.begin(), order.end(), 0);
  for (auto& index : order) std::swap(index, order[static_cast<size_t>(Rng().Range(1, hand.Count()))]);
  auto discard = board.GetDiscardMove(hand.Item(order.at(0)), hand.Item(order.at(1)));
  discard->player = seat;
  return discard;
}
}
