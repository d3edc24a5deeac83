#include <algorithm>

#include "base/random.hpp"
#include "core/rules/CardSorter.hpp"
#include "core/rules/Deck.hpp"
#include "core/rules/GameBoard.hpp"

// From the cut for the deal to the starter.
namespace cribbage {
namespace {
template <class F>
Ptr<CutMove> CutOneOf(const GameBoard& board, F accepts) {
  SmallList<int> candidates;
  candidates.reserve(static_cast<size_t>(board.gameDeck->Count()));
  for (int i = 0; i < board.gameDeck->Count(); ++i)
    if (accepts(board.gameDeck->Item(i)->rank)) candidates.push_back(i);
  if (candidates.empty()) throw std::out_of_range("no card to cut");
  const int index = candidates[static_cast<size_t>(Rng().Range(0, static_cast<int>(candidates.size())))];
  return New<CutMove>(board.currentPlayer, index, board.gameDeck->Item(index));
}
}

Ptr<CutMove> GameBoard::GetRandomCutMove() const {
  return CutOneOf(*this, [this](int rank) {
    return std::none_of(initialCutMoves.begin(), initialCutMoves.end(),
                        [&](auto& cut) { return cut->card->rank == rank; });
  });
}
Ptr<CutMove> GameBoard::GetRandomCutMoveInRange(int minRank, int maxRank) const {
  return CutOneOf(*this, [&](int rank) { return rank >= minRank && rank <= maxRank; });
}

void GameBoard::ApplyCutMove(CutMove& move) {
  const auto sameCard = [&](auto& card) { return card->uniqueId == move.card->uniqueId; };
  if (std::any_of(gameDeck->begin(), gameDeck->end(), sameCard)) {
    gameDeck->Remove(move.card);
  } else if (const int index = gameDeck->IndexOfCard(move.card); index >= 0) {
    // Cut on another device, whose deck has cards of its own.
    move.index = index;
    move.card = gameDeck->DealCardAtIndex(index);
  }
  initialCutMoves.push_back(&move);
  if (std::ssize(initialCutMoves) < configuration.playerCount) return moveToNextPlayer();
  // Online both may cut the same rank at once, each before the other in his own list: there the lower seat deals.
  const auto order = [this](auto& cut) { return std::pair(cut->card->rank, IsNetworkGame() ? cut->player : 0); };
  const auto lowest = std::min_element(initialCutMoves.begin(), initialCutMoves.end(),
                                       [&](auto& a, auto& b) { return order(a) < order(b); });
  cribPlayer = currentPlayer = (*lowest)->player;
  UpdateStage(GameStage::CardDeal);
}

Ptr<DealMove> GameBoard::GetDealMove(Ptr<CardCollection> dealDeck) {
  ++properties.dealCount;
  auto move = New<DealMove>(configuration.playerCount);
  move->player = cribPlayer;
  move->Deck = dealDeck ? std::move(dealDeck) : Deck::NewStandardDeck(1);
  move->Deck->Shuffle();
  LogDebug("[GameBoard][GetDealMove] deck: {}", move->Deck->Count());
  int seat = currentPlayer;
  for (int cards = configuration.DealCount() * configuration.playerCount; cards > 0; --cards) {
    seat = NextSeat(seat);
    auto card = move->Deck->DealCard();
    if (!card) throw std::out_of_range("a deck too small for the deal");
    card->currentState = CardState::FaceDown;
    move->DealtCards[static_cast<size_t>(seat)]->Add(std::move(card));
  }
  for (size_t hand = 0; hand < 2; ++hand) CardSorter::SortingHand(*move->DealtCards.at(hand));
  return move;
}

void GameBoard::ApplyDealMove(DealMove& move) {
  ++currentRound;
  playMoves.clear(), countMoves.clear();
  cribPlayer = properties.dealer = move.player;
  discardPile->Clear();
  gameDeck = move.Deck;
  for (auto& hand : playerHands) hand->Clear();
  std::fill(playerStates.begin(), playerStates.end(), PlayerState::Playing);
  cribCards->Clear();
  topCard = {};
  for (size_t seat = 0; seat < move.DealtCards.size(); ++seat) playerHands.at(seat) = move.DealtCards[seat];
  if (move.CribCard) cribCards->Add(move.CribCard);
  properties.isGoldenHand = false;
  DealMoveCompleted(move);
}
void GameBoard::DealMoveCompleted(DealMove&) {
  moveToNextPlayer(cribPlayer);
  UpdateStage(GameStage::Discard);
}

Ptr<DiscardMove> GameBoard::GetDiscardMove(const Ptr<PlayingCard>& first, const Ptr<PlayingCard>& second) const {
  return New<DiscardMove>(currentPlayer, first, second);
}
void GameBoard::ApplyDiscard(DiscardMove& move) {
  for (auto& card : {move.firstCard, move.secondCard}) {
    if (!card) continue;
    cribCards->Add(card);
    GetHand(move.player)->Remove(card);
  }
  if (cribCards->Count() != 4) return moveToNextPlayer(move.player);
  CardSorter::SortingHand(*cribCards);
  UpdateStage(GameStage::CutDeck);
  currentPlayer = cribPlayer;
}

Ptr<CardMove> GameBoard::GetCutDeckMove() {
  return GetCutDeckMove(properties.goldenHandTopCard ? properties.goldenHandTopCard : gameDeck->DealCard());
}
Ptr<CardMove> GameBoard::GetCutDeckMove(int index) { return GetCutDeckMove(gameDeck->DealCardAtIndex(index)); }
Ptr<CardMove> GameBoard::GetCutDeckMove(Ptr<PlayingCard> card) const {
  if (!card) throw std::out_of_range("no card to cut");
  auto move = New<CardMove>(MoveType::CutDeck, cribPlayer, std::move(card));
  if (move->card->rank == 11) move->Award(2, ScoreAction::Nob, "Starter card is a Jack");
  return move;
}
void GameBoard::ApplyCutDeckMove(CardMove& move) {
  topCard = move.card;
  move.player = cribPlayer;
  playMoves.push_back(&move);
  AddPoints(move);
  currentTotal = 0;
  UpdateStage(GameStage::PlayCards);
  moveToNextPlayer(cribPlayer);
  properties.goldenHandTopCard = {};
}
}
