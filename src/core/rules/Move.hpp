#pragma once
#include "core/rules/CardCollection.hpp"
#include "core/rules/Enums.hpp"
#include "core/rules/Reason.hpp"
#include "core/rules/ScoreAction.hpp"

namespace cribbage {
class ExplanationMove;

// One action of a seat or of the game. Boards, saved games, peers and the table's animations share the object.
class Move : public Saved {
 public:
  explicit Move(MoveType type = MoveType::CardPlay, int player = 0) : type(type), player(player) {}
  virtual std::string DebugString() const;
  virtual void Reset() {}
  void Fields(Archive& a) override;
  static Move* Choose(const Json& from);  // by "type"; null for a kind without a class
  bool FitsItsType() const;               // a damaged save may name another class than the type asks for

  MoveType type;
  int player;
  int moveId = -1;  // until the online game numbers it
};

// A move that may score. What stood before it lets an undo restore the board.
class ScoredMove : public Move {
 public:
  explicit ScoredMove(MoveType type = MoveType::CardPlay, int player = 0);
  ~ScoredMove() override;
  std::string DebugString() const override;
  void Reset() override;
  void AddExplanation(Ptr<ExplanationMove> record);
  void Award(int points, ScoreAction action, const Reason& reason);  // these points, for this one reason
  void Fields(Archive& a) override;
  static ScoredMove* Choose(const Json& from);

  int points = 0;
  int previousScore = 0;
  int previousTotal = 0;
  PlayerState previousState = PlayerState::Playing;
  GameStage previousStage = GameStage::Initial;
  Reason reason;
  SmallList<Ptr<ExplanationMove>> explanation;
};

// One scoring combination of a scored move.
class ExplanationMove : public ScoredMove {
 public:
  ExplanationMove();
  // From the thread's pool, where it returns by itself when nobody holds it any more.
  static Ptr<ExplanationMove> Get();
  void Reset() override;
  void Fields(Archive& a) override;

  Ptr<PlayingCard> Card;
  Ptr<CardCollection> Cards;
  ScoreAction scoreAction = ScoreAction::None;

 protected:
  void Unused() override;

 private:
  bool isPooled = false;
};
}
