#include <algorithm>

#include "core/rules/CountingUtilities.hpp"
#include "core/rules/GameBoard.hpp"

namespace cribbage {
static bool AllPlayed(const CardCollection& hand) {
  return std::all_of(hand.begin(), hand.end(), [](auto& card) { return card->played; });
}

bool GameBoard::HasPlayableCard(int seat) const {
  auto& hand = *GetHand(seat);
  return std::any_of(hand.begin(), hand.end(), [this](auto& card) { return IsPlayable(*card); });
}
int GameBoard::GetUniqueMoves() const {
  unsigned ranks = 0;
  for (auto& card : *GetHand(currentPlayer))
    if (IsPlayable(*card)) ranks |= 1u << card->rank;
  return std::popcount(ranks);
}
bool GameBoard::HasGo() const {
  return std::count(playerStates.begin(), playerStates.end(), PlayerState::Go) >= configuration.playerCount - 1;
}
int GameBoard::GoPlayer() const {
  for (int seat = configuration.playerCount - 1; seat > 0; --seat)
    if (playerStates[static_cast<size_t>(seat)] == PlayerState::Playing) return seat;
  return 0;
}
bool GameBoard::HasPlayedAllCards(int seat) const { return AllPlayed(*GetHand(seat)); }
bool GameBoard::AllCardsPlayed() const {
  return std::all_of(playerHands.begin(), playerHands.end(), [](auto& hand) { return AllPlayed(*hand); });
}

GameBoard::PlayableList GameBoard::PlayableCards(int seat) const {
  PlayableList cards;
  cards.reserve(4);
  for (auto& card : *GetHand(seat))
    if (IsPlayable(*card)) cards.push_back(card.get());
  return cards;
}
SmallList<Ptr<CardMove>> GameBoard::GetPossibleMoves(int seat) const {
  SmallList<Ptr<CardMove>> moves;
  moves.reserve(4);
  for (auto* card : PlayableCards(seat)) moves.push_back(New<CardMove>(MoveType::CardPlay, seat, card));
  return moves;
}
Ptr<CardMove> GameBoard::GetMoveForCard(const Ptr<PlayingCard>& card) const {
  return IsPlayable(*card) ? New<CardMove>(MoveType::CardPlay, currentPlayer, card) : nullptr;
}

// For the undo.
void GameBoard::RememberBefore(ScoredMove& move) {
  playMoves.push_back(&move);
  move.previousStage = stage;
  move.previousTotal = currentTotal;
  move.previousState = playerStates.at(static_cast<size_t>(move.player));
}

void GameBoard::ApplyCardMove(CardMove& move) {
  RememberBefore(move);
  discardPile->Add(move.card);
  move.points = 0;
  move.reason = "";
  if (move.player == MyPlayerId()) canUndo = GetUniqueMoves() > 1;
  currentTotal += move.card->Value();
  LogDebug([&] { return "[ApplyCardMove] Move: " + ToText(move); });
  MarkPlayed(move, true);
  PassTheTurn();
  CountingUtilities::CountPlayMove(move, *discardPile);
  RepairHands();
  AddPoints(move);
}

// The hand's own card too: a scripted or remote player lays cards of its own making.
void GameBoard::MarkPlayed(CardMove& move, bool played) {
  move.card->played = played;
  auto& hand = *GetHand(move.player);
  if (const int index = hand.IndexOfCard(move.card); index >= 0) hand.Item(index)->played = played;
}

bool GameBoard::OthersAreOut() const {
  for (int seat = 0; seat < configuration.playerCount; ++seat)
    if (seat != currentPlayer && !HasPlayedAllCards(seat)) return false;
  return true;
}
void GameBoard::PassTheTurn() {
  const bool canGoOn = HasPlayableCard(currentPlayer);
  if (HasGo()) {
    if (!canGoOn) UpdateStage(GameStage::NoMoves);
    return;
  }
  if (canGoOn && OthersAreOut()) return;
  if (!canGoOn && AllCardsPlayed()) {
    LogDebug(
        [this] { return fmt::format("[{}][ApplyCardMove] All cards Played, next GameStage.NoMoves", ClassName()); });
    return UpdateStage(GameStage::NoMoves);
  }
  if (currentTotal == 31) return UpdateStage(GameStage::NoMoves);
  moveToNextPlayer();
  if (!HasPlayableCard(currentPlayer)) UpdateStage(GameStage::NoMoves);
}

// A hand that kept too many cards could never be played out.
void GameBoard::RepairHands() {
  for (size_t seat = 0; seat < playerHands.size(); ++seat) {
    auto& hand = *playerHands[seat];
    if (hand.Count() <= 4 || hand.Count() - hand.CardInHand() != 4) continue;
    for (auto& card : hand) {
      if (card->played) continue;
      LogDebug("[GameBoard][ApplyCardMove] for some reason we mark all cards on player {0}, card {1}", seat,
               card->Identifier());
      card->played = true;
      cribCards->Add(card);
    }
  }
}

void GameBoard::ApplyGoMove(GoMove& move) {
  RememberBefore(move);
  playerStates[static_cast<size_t>(move.player)] = PlayerState::Go;
  currentPlayer = move.player;
  UpdateCurrentPlayer();
  if (HasPlayableCard(currentPlayer)) UpdateStage(GameStage::PlayCards);
  AddPoints(move);
}

Ptr<ScoredMove> GameBoard::GetCardPlayEndMove() const {
  const bool allPlayed = AllCardsPlayed();
  if (currentTotal != 31 && !allPlayed && !HasGo()) return New<GoMove>(currentPlayer);
  auto end = New<EndRoundMove>(currentPlayer);
  if (currentTotal == 31) return end;
  if (allPlayed) {
    end->Award(1, ScoreAction::LastCard, "Last card");
    LogDebug([this] { return fmt::format("[{}][GetCardPlayEndMove] EndRoundMove", ClassName()); });
  } else {
    end->player = GoPlayer();
    end->Award(1, ScoreAction::Go, "Point for go");
  }
  return end;
}

void GameBoard::ApplyEndRoundMove(EndRoundMove& move) {
  RememberBefore(move);
  move.Cards->Add(*discardPile);
  currentTotal = 0;
  discardPile->Clear();
  std::fill(playerStates.begin(), playerStates.end(), PlayerState::Playing);
  if (AllCardsPlayed()) {
    LogDebug([this] { return fmt::format("[{}][ApplyEndRoundMove] All cards Played, next Count Cards", ClassName()); });
    UpdateStage(GameStage::CountCards);
    moveToNextPlayer(cribPlayer);
  } else {
    UpdateStage(GameStage::PlayCards);
    currentPlayer = move.player;
    for (int tries = 0; tries < configuration.playerCount; ++tries) {
      moveToNextPlayer();
      if (HasPlayableCard(currentPlayer)) break;
    }
  }
  AddPoints(move);
}
}
