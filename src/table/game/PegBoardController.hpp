#pragma once
#include "core/rules/GameBoard.hpp"
#include "table/look/PegTracks.hpp"
#include "table/overlays/Indicators.hpp"

namespace cribbage {
// One of a side's two pegs.
struct Peg {
  int score = 0, previousScore = 0;
  void SetScore(int to);
};

// The board whose pegs leapfrog. Side 0 is always the local player, whatever the seat.
class PegBoardController : public Component {
 public:
  std::vector<Ref<PlayerScoreIndicator>> playerScoreIndicators;
  Ref<PegTracks> tracks, lastStreet;  // the whole board, and its end from nearby
  FIELDS(Component, playerScoreIndicators, tracks, lastStreet)

  void SetBoard(GameBoard& shown);
  void DrawAhead(bool draw) {  // the close board, unseen
    if (!isClose) lastStreet->Owner().alpha = draw ? .004f : 0;
  }
  void RefreshBoard();      // all pegs where the board has them
  void RefreshWhenWrong();  // two pegs don't remember more than two jumps

  // An update is open from Begin to End; the moving peg jumps hole by hole.
  void BeginScoreUpdate(int playerId) { Begin(playerId, false); }
  void BeginBonusScoreUpdate(int playerId);
  engine::Routine ApplyScoreUpdateCoroutine(int targetScore, std::function<void()> handler);
  void ApplyScoreUpdate(int targetScore, std::function<void()> handler);
  void EndScoreUpdate();
  void BeginScoreRollback(int playerId) { Begin(playerId, true); }
  void ApplyScoreRollback(int targetScore, std::function<void()> handler);
  void EndScoreRollback();
  void ApplyZeroPointCount(int playerId, std::function<void()> handler);

 private:
  int SideOf(int playerId) const { return playerId == board->MyPlayerId() ? 0 : 1; }
  void Begin(int playerId, bool higherMoves);
  engine::Routine Rollback(int targetScore, std::function<void()> handler);
  engine::Routine AnimatePegToScore(Peg& peg);
  void ShowPegs();
  void Hop(int from, double seconds);
  void ComeCloser(bool close, double seconds);
  void ShowScore(int side, int score);

  Ptr<GameBoard> board;
  std::array<std::array<Peg, 2>, 2> pegs;
  Peg *movingPeg = nullptr, *staticPeg = nullptr, *carried = nullptr;
  int movingSide = 0;
  bool isClose = false, isOpening = false;
};
}
