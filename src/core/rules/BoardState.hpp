#pragma once
#include "base/event.hpp"
#include "core/rules/BoardProperties.hpp"
#include "core/rules/CountMove.hpp"
#include "core/rules/GameConfiguration.hpp"
#include "core/rules/ICribPlayer.hpp"
#include "core/rules/Moves.hpp"

namespace cribbage {
using SeatNumbers = SmallList<int>;

// The whole state of one game as it is saved and sent, and what others ask about it.
class BoardState : public Saved {
 public:
  void Fields(Archive& a) override;

  int NextSeat(int seat) const { return (seat + 1) % configuration.playerCount; }
  PlayerType TypeForPlayer(int seat) const { return configuration.players.at(static_cast<size_t>(seat)).type; }
  PlayerType CurrentType() const { return TypeForPlayer(currentPlayer); }
  int SeatOf(PlayerType type) const;  // -1 if none
  int MyPlayerId() const { return SeatOf(PlayerType::User); }
  int ComputerPlayerId() const { return SeatOf(PlayerType::AI); }
  int RemotePlayerId() const { return SeatOf(PlayerType::Remote); }
  bool IsNetworkGame() const { return RemotePlayerId() >= 0; }
  bool IsMasterClient() const { return RemotePlayerId() > 0; }
  bool IsMyTurn() const { return CurrentType() == PlayerType::User; }
  bool IsComputerTurn() const { return CurrentType() == PlayerType::AI; }
  bool IsRemoteUserTurn() const { return CurrentType() == PlayerType::Remote; }
  bool IsMyMove(const Move& move) const { return move.player == MyPlayerId(); }

  const Ptr<CardCollection>& GetHand(int seat) const { return playerHands.at(static_cast<size_t>(seat)); }
  bool HasPlayedCards(int seat) const;
  Ptr<PlayingCard> GetOpponenCardById(std::string_view code) const;
  int GetPreviousScoreForPlayer(int seat) const { return previousScores.at(static_cast<size_t>(seat)); }
  int GetCurrentScoreForPlayer(int seat) const { return currentScores.at(static_cast<size_t>(seat)); }
  int GetRawGamePointsPlayer() const { return totalRawPlayScores.empty() ? 0 : totalRawPlayScores[0]; }
  int GetRawGamePointsOpponent() const { return totalRawPlayScores.size() < 2 ? 0 : totalRawPlayScores[1]; }
  const std::string& Identifier() const { return properties.id; }
  int64_t DealCount() const { return properties.dealCount; }
  const Ptr<GameOverStatistics>& Statistics() const { return properties.gameStatistics; }
  bool IsPlayerHandGolden() const { return properties.isGoldenHand; }
  Json GetPropertyValue(const char* name) const;  // null when absent
  bool IsItBeginOfTheGame() const { return SessionCount == 0; }
  bool IsRedealRequired() const;
  bool DidOpponentScore() const;
  bool ShowUndoFTUE() const { return showUndoFTUE && DidOpponentScore(); }
  int BestPossibleHandCount() const;

  GameConfiguration configuration;
  GameStage stage = GameStage::Initial;  // changes through GameBoard::UpdateStage
  SmallList<Ptr<CutMove>> initialCutMoves;
  SeatNumbers previousScores, currentScores;  // back and front pegs
  SmallList<PlayerState> playerStates;
  int currentTotal = 0;  // the count of the pegging sequence
  Ptr<CardCollection> gameDeck;
  int currentPlayer = 0;
  int cribPlayer = 0;                          // the dealer, -1 before the first deal
  SmallList<Ptr<CardCollection>> playerHands;  // played cards stay, marked played
  Ptr<CardCollection> cribCards, discardPile;
  Ptr<PlayingCard> topCard;
  Ptr<CountMove> countMove;
  bool isForfeit = false;
  int winner = 0;  // after a forfeit
  Ptr<CardCollection> bestHand;
  Ptr<PlayingCard> bestHandTopCard;
  int bestHandScore = 0;
  int currentRound = 0;
  SmallList<Ptr<ScoredMove>> playMoves;  // of this round, as are the counts
  SmallList<Ptr<CountMove>> countMoves;
  SeatNumbers totalHandScores, totalCribScores, totalPlayScores;
  SeatNumbers totalRawPlayScores = {0, 0, 0};  // also what came after the 121st point
  BoardProperties properties;
  float ElapsedTime = 0;
  int SessionCount = 0;
  bool canUndo = false, showUndoFTUE = false, showPointDoublerFTUE = false;
  std::vector<bool> playersRoundComplete;
  Ptr<Move> untoldMove;  // whoever counts moves hasn't heard of it yet: it is being shown

  Ptr<ICribPlayer> computerPlayer;
  Event<GameStage> OnGameStageChanged;
};
}
