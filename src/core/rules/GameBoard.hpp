#pragma once
#include "core/rules/BoardState.hpp"
#include "core/rules/PowerupMoves.hpp"

namespace cribbage {
struct RoundRecord;

// The rules of one game. It makes the moves that each stage asks for and applies them; it never refuses one,
// so a driver takes its moves only from here.
class GameBoard : public BoardState {
 public:
  GameBoard() = default;  // for reading
  explicit GameBoard(const GameConfiguration& config);
  static Ptr<GameBoard> BoardWithConfiguration(const GameConfiguration& config);  // null for a mode without a board
  static GameBoard* Choose(const Json& from);                                     // by its mode, for JSON without tags
  void Fields(Archive& a) override;
  bool VerifyBoard();  // after reading: fills what older saves lack; false when the board can't be played
  void UpdateStateFromRemote(const GameBoard& remote);

  void ApplyMove(const Ptr<Move>& move);
  void UpdateStage(GameStage newStage);
  void SaveGame();

  // The moves of the stages, in the order of a round.
  Ptr<CutMove> GetRandomCutMove() const;
  Ptr<CutMove> GetRandomCutMoveInRange(int minRank, int maxRank) const;
  virtual Ptr<DealMove> GetDealMove(Ptr<CardCollection> dealDeck = {});
  Ptr<DiscardMove> GetDiscardMove(const Ptr<PlayingCard>& first, const Ptr<PlayingCard>& second) const;
  virtual Ptr<CardMove> GetCutDeckMove();
  virtual Ptr<CardMove> GetCutDeckMove(int index);
  Ptr<CardMove> GetCutDeckMove(Ptr<PlayingCard> card) const;
  SmallList<Ptr<CardMove>> GetPossibleMoves(int seat) const;
  SmallList<Ptr<CardMove>> GetPossibleMoves() const { return GetPossibleMoves(currentPlayer); }
  Ptr<CardMove> GetMoveForCard(const Ptr<PlayingCard>& card) const;  // null when it may not be played
  using PlayableList = SmallList<PlayingCard*>;
  PlayableList PlayableCards(int seat) const;
  bool CanMakeMove(const CardMove& move) const { return IsPlayable(*move.card); }
  Ptr<ScoredMove> GetCardPlayEndMove() const;
  Ptr<CountMove> CountCards(int seat, bool addPoints);
  void ClearCountMove();  // after the round summary: the next deal
  Ptr<RoundCompleteMove> GetRoundCompleteMove(int seat) const { return New<RoundCompleteMove>(seat); }
  Ptr<ForfeitMove> GetForfeitMove(int seat) const { return New<ForfeitMove>(seat); }

  // Power-ups.
  virtual Ptr<DealMove> GetGoldenHandFirstDeal();
  Ptr<GoldenHandMove> GetGoldenHandDeal();
  Ptr<GoldenHandPlayMove> GetGoldenHandPlay();
  Ptr<UndoMove> GetUndoMove() const { return New<UndoMove>(MyPlayerId()); }
  Ptr<DoubleMove> GetDoubleMove() const;
  virtual const char* GoldenHandPlayerFirstDeal() const { return "10S,KD,4C,7H,9C,QS"; }
  virtual const char* GoldenHandOpponentFirstDeal() const { return "7C,8C,KC,10D,4H,AH"; }
  virtual const char* GoldenHandFTUEDealCards() const { return "JH,5S,5C,5D,2C,8D"; }
  virtual const char* GoldenHandFTUETopCard() const { return "5H"; }

  // The end of the game.
  bool IsGameOver() const;
  int GetWinner() const;
  bool iWon() const { return IsGameOver() && GetWinner() == MyPlayerId(); }
  bool IsSkunk() const;
  bool IsDoubleSkunk() const;
  AlertType GetGameOverAlertType() const;
  void ForfeitGameWithWinner(int winnerId);
  void EndGame();  // pays and records the game, once
  ScoreActionStats& PlayerScoreActions();

  // Facts of the pegging.
  bool IsPlayable(const PlayingCard& card) const { return !card.played && currentTotal + card.Value() <= 31; }
  bool HasPlayableCard(int seat) const;
  int GetUniqueMoves() const;  // ranks among the current seat's playable cards
  bool HasGo() const;
  int GoPlayer() const;
  bool AllCardsPlayed() const;
  bool HasPlayedAllCards(int seat) const;

  // Seats and cards, for the table and the online game.
  void SetCurrentPlayer(int seat) { currentPlayer = seat; }
  void moveToNextPlayer() { moveToNextPlayer(currentPlayer); }
  void moveToNextPlayer(int seat) { currentPlayer = NextSeat(seat); }
  int nextCribPlayer() const { return NextSeat(cribPlayer); }
  void UpdateCurrentPlayer();
  void MoveCard(const Ptr<PlayingCard>& card, int index);
  void SetupGameDeck(const CardCollection& deck);
  void SetupGameDeck(const std::string& codes);
  void ClearCardsPlayed();
  bool IsNetworkRoundCompleteForPlayer(int seat) const { return playersRoundComplete.at(static_cast<size_t>(seat)); }
  bool IsNetworkRoundComplete() const;
  void ResetRoundCompletion();

 protected:
  virtual Ptr<Hint> GetMoveHint() { return {}; }
  virtual void ApplyMoveInternal(Move& move);
  virtual int CountMistakes(int) { return 0; }
  virtual void ApplyCountMove(CountMove& move);
  virtual void CountMoveComplete(CountMove& move);
  virtual void DealMoveCompleted(DealMove& move);
  virtual bool GoldenHandFilter(const CardCollection& cards, const Ptr<PlayingCard>& topCard) const;
  virtual Ptr<GameOverStatistics> CreateGameStatistics();
  virtual bool ReportsMoves() const { return true; }  // to the achievements
  virtual void FillWhatOlderSavesLack();
  void AddPoints(ScoredMove& move);
  void RecordRoundStats();

 private:
  void ApplyCutMove(CutMove& move);
  void ApplyDealMove(DealMove& move);
  void ApplyDiscard(DiscardMove& move);
  void ApplyCutDeckMove(CardMove& move);
  void ApplyCardMove(CardMove& move);
  void ApplyGoMove(GoMove& move);
  void ApplyEndRoundMove(EndRoundMove& move);
  void ApplyForfeitMove(ForfeitMove& move);
  void ApplyGoldenHandMove(GoldenHandMove& move);
  void ApplyGoldenHandPlayMove(GoldenHandPlayMove& move);
  void ApplyUndoMove(UndoMove& move);
  void ApplyDoubleMove(DoubleMove& move);

  RoundRecord PointsOfRound() const;        // the player's, so far
  RoundRecord PointsOfEndedRounds() const;  // all of them
  bool IsUser(const Move& move) const { return TypeForPlayer(move.player) == PlayerType::User; }
  bool IsPastTheLastHole() const;
  SeatNumbers& TotalsFor(const ScoredMove& move);
  void RememberBefore(ScoredMove& move);
  void MarkPlayed(CardMove& move, bool played);
  bool OthersAreOut() const;
  void PassTheTurn();
  void RepairHands();
  void CheckEnteredCount(CountMove& move);
  void KeepBestHand(CountMove& move);
  void ReportMove(ScoredMove& move);
  void RecordPlayerScoreActions(Move& move);
  void GameOver();
  const char* ClassName() const { return SavedName(*this); }
  template <class M>
  void TakeGoldenHand(M& move);
  void TakeBack(ScoredMove& move);
  void RestoreGoes();

  bool endProcessed = false;  // neither saved nor taken over from a peer
};
}
