#pragma once
#include "core/rules/Move.hpp"

namespace cribbage {
// A hand or crib counted, by the game or by a player who may be wrong.
class CountMove : public ScoredMove {
 public:
  explicit CountMove(int player = 0) : CountMove(MoveType::Count, player) {}
  void Fields(Archive& a) override;

  virtual bool IsOverCount() const { return !Autocount && Penalty > 0; }
  virtual bool IsUnderCount() const { return !Autocount && PointAdjustment < 0; }
  virtual bool IsPerfectCount() const { return !Autocount && PointAdjustment == 0; }
  int OverCountedPoints() const { return IsOverCount() ? PointAdjustment : 0; }
  int PossiblePoints() const { return IsOverCount() ? Penalty + points : points - PointAdjustment; }
  int MissedPoints() const { return IsUnderCount() ? -PointAdjustment : 0; }
  int TotalPoints() const;  // what the cards are worth, whatever was counted

  bool Autocount = true;
  bool isCrib = false;
  Ptr<CardCollection> Cards = CardCollection::Get();
  int PointAdjustment = 0;  // entered minus true points
  int Penalty = 0;

 protected:
  CountMove(MoveType type, int player) : ScoredMove(type, player) {}
};

// Muggins: taking the points that the opponent missed.
class MugMove : public CountMove {
 public:
  explicit MugMove(int player = 0) : CountMove(MoveType::Mug, player) { Autocount = false; }
  void Fields(Archive& a) override { CountMove::Fields(a), a("MugOverCount", MugOverCount); }
  bool IsOverCount() const override { return Penalty > 0 || MugOverCount > 0; }
  int MugOverCount = 0;  // how far the claim went beyond the true count
};

class NoMugMove : public Move {
 public:
  explicit NoMugMove(int player = 0) : Move(MoveType::NoMug, player) {}
};
}
