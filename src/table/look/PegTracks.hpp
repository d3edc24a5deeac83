#pragma once
#include "engine/theme.hpp"

namespace cribbage {
struct BoardShape;

// Two straight tracks of 121 holes: the longer light leads. `first` shows only the end of the board, larger.
class PegTracks : public engine::Component {
 public:
  int mine = 0, mineBack = 0, theirs = 0, theirsBack = 0;
  int carriedSide = -1, carriedFrom = 0, carriedTo = 0;  // the peg between two holes is held a little higher
  float wayLeft = 0;                                     // of the hop between them: 1 to 0
  float first = 0;
  std::string myPeg = "peg-bone", theirPeg = "peg-brass";
  bool lead = true;  // writes by how many points the leader is ahead
  const engine::TextStyle *numbers = nullptr, *tag = nullptr;
  const engine::Surface* next = nullptr;                            // the holes left to the winner
  const engine::Surface *mySkunk = nullptr, *theirSkunk = nullptr;  // a line that only one has passed
  FIELDS(Component, mine, mineBack, theirs, theirsBack, first, lead, numbers, tag, next, mySkunk, theirSkunk)
  void Draw(engine::Painter& painter, engine::Vec size) override;
  engine::Vec HoleAt(engine::Vec size, int side, int score) const;  // where a peg stands; side 1: theirs

 private:
  void DrawMarks(engine::Painter& painter, const BoardShape& shape) const;
  void LeanAbout(engine::Painter& painter, engine::Vec foot, float degrees) const;
  void DrawLead(engine::Painter& painter, const BoardShape& shape) const;
};
}
