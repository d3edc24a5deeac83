#include "core/rules/CardSorter.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "core/rules/Deck.hpp"
#include "core/rules/GameBoard.hpp"
#include "core/rules/GameServices.hpp"

namespace cribbage {
bool GameBoard::GoldenHandFilter(const CardCollection& cards, const Ptr<PlayingCard>& topCard) const {
  const int count = CountingUtilities::CountHand(nullptr, cards, topCard, false);
  if (count >= 16) Services().LogGamePlay([&] { return fmt::format("GoldenHand Deal Count   {}", count); });
  return count >= 16;
}

Ptr<DealMove> GameBoard::GetGoldenHandFirstDeal() {
  properties.dealer = currentPlayer = cribPlayer = 0;
  stage = GameStage::CardDeal;
  auto move = GetDealMove();
  move->Deck = Deck::NewStandardDeck(1);
  for (size_t seat = 0; seat < 2; ++seat) {
    auto& hand = *move->DealtCards.at(seat);
    hand.SetCardCollectionFromString(seat == 0 ? GoldenHandPlayerFirstDeal() : GoldenHandOpponentFirstDeal());
    hand.Shuffle();
    for (auto& card : hand) move->Deck->Remove(card);
    CardSorter::SortingHand(hand);
  }
  properties.goldenHandTopCard = PlayingCard::Create(GoldenHandFTUETopCard());
  properties.goldenHandTopCard->isGolden = true;
  return move;
}

static Ptr<CardCollection> PoolOf(const GameBoard& board) {
  auto pool = board.gameDeck->Copy();
  pool->Add(*board.GetHand(board.currentPlayer));
  return pool;
}

Ptr<GoldenHandMove> GameBoard::GetGoldenHandDeal() {
  Ptr<GoldenHandMove> move;
  if (properties.goldenHandTopCard && !properties.isGoldenHand) {  // the introduction
    move = New<GoldenHandMove>();
    move->newHand = CardCollection::Get();
    move->newHand->AddPlayingCardsFromString(GoldenHandFTUEDealCards());
    for (auto& card : *move->newHand) card->isGolden = true;
    move->newDeck = PoolOf(*this);
    move->topCard = properties.goldenHandTopCard;
  } else {
    const auto filter = [this](auto& hand, auto& starter) { return GoldenHandFilter(hand, starter); };
    move = CountingUtilities::CreateGoldenHandMove(configuration.DealCount(), PoolOf(*this), filter);
  }
  move->returnedCards = GetHand(currentPlayer)->Copy();
  move->player = currentPlayer;
  for (auto* cards : {&move->returnedCards, &move->newHand, &move->newDeck}) CardSorter::SortingHand(**cards);
  return move;
}

Ptr<GoldenHandPlayMove> GameBoard::GetGoldenHandPlay() {
  const auto filter = [this](auto& hand, auto& starter) { return GoldenHandFilter(hand, starter); };
  auto move = CountingUtilities::CreateGoldenHandPlayMove(GetHand(0)->Count(), topCard, PoolOf(*this), filter);
  move->player = currentPlayer;
  return move;
}

void GameBoard::ApplyGoldenHandMove(GoldenHandMove& move) {
  TakeGoldenHand(move);
  properties.goldenHandTopCard = move.topCard;
}
void GameBoard::ApplyGoldenHandPlayMove(GoldenHandPlayMove& move) { TakeGoldenHand(move); }

template <class M>
void GameBoard::TakeGoldenHand(M& move) {
  auto& hand = playerHands.at(static_cast<size_t>(move.player));
  move.prevHand = std::exchange(hand, move.newHand);
  currentPlayer = move.player;
  gameDeck = move.newDeck;
  properties.isGoldenHand = true;
}

void GameBoard::ApplyUndoMove(UndoMove& undo) {
  for (bool done = false; !done && !playMoves.empty();) {
    const auto move = playMoves.back();
    playMoves.pop_back();
    undo.moves.push_back(move);
    TakeBack(*move);
    done = move->type == MoveType::CardPlay && IsUser(*move);
  }
  RestoreGoes();
  canUndo = false;
}

void GameBoard::TakeBack(ScoredMove& move) {
  const auto seat = static_cast<size_t>(move.player);
  stage = move.previousStage;
  currentTotal = move.previousTotal;
  currentPlayer = move.player;
  // What came after the 121st point never reached the pegs.
  if (currentScores.at(seat) != move.previousScore) totalPlayScores.at(seat) -= move.points;
  previousScores.at(seat) = currentScores.at(seat) = move.previousScore;
  if (auto* end = dynamic_cast<EndRoundMove*>(&move)) discardPile->Add(*end->Cards);
  if (move.type != MoveType::CardPlay) return;
  auto& laid = static_cast<CardMove&>(move);
  discardPile->Remove(laid.card);
  MarkPlayed(laid, false);
}

// The end of a sequence cleared everybody's go, and a move remembers only its own seat's.
void GameBoard::RestoreGoes() {
  std::fill(playerStates.begin(), playerStates.end(), PlayerState::Playing);
  for (auto move = playMoves.rbegin(); move != playMoves.rend() && (*move)->type != MoveType::EndRound; ++move)
    if ((*move)->type == MoveType::Go) playerStates.at(static_cast<size_t>((*move)->player)) = PlayerState::Go;
}

Ptr<DoubleMove> GameBoard::GetDoubleMove() const {
  auto move = New<DoubleMove>(MyPlayerId());
  int points = 0;
  for (auto& count : countMoves)
    if (count->player == move->player) points += count->points;
  for (auto& play : playMoves)
    if (play->player == move->player) points += play->points;
  move->Award(points, ScoreAction::PointDoubler, Services().Text("STRING_REASON_DOUBLE"));
  return move;
}
void GameBoard::ApplyDoubleMove(DoubleMove& move) {
  ++properties.doublesUsed;
  properties.doubledIn = currentRound;
  currentPlayer = move.player;
  AddPoints(move);
}
}
