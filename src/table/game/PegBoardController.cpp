#include "table/game/PegBoardController.hpp"

#include "app/SoundManager.hpp"
#include "engine/tween.hpp"
#include "table/overlays/Indicators.hpp"

namespace cribbage {
REGISTER(PegBoardController)

void Peg::SetScore(int to) {
  if (to > 121) LogError("Peg: Score > 121 yo");
  previousScore = std::exchange(score, to);
}

void PegBoardController::SetBoard(GameBoard& shown) {
  board = &shown;
  for (auto* each : {tracks.Get(), lastStreet.Get()})
    each->myPeg = PegLook(true).pegIcon, each->theirPeg = PegLook(false).pegIcon;
  isOpening = true;
  RefreshBoard();
  isOpening = false;
}
void PegBoardController::RefreshBoard() {
  carried = nullptr;
  for (int seat = 0; seat < 2; ++seat) {
    const int previous = board->GetPreviousScoreForPlayer(seat), current = board->GetCurrentScoreForPlayer(seat);
    auto& [back, front] = pegs[size_t(SideOf(seat))];
    back = {previous, std::max(previous - 2, 0)};
    front = {current, std::max(previous - 1, 0)};
    ShowScore(SideOf(seat), current);
  }
  ShowPegs();
}
void PegBoardController::RefreshWhenWrong() {
  for (int seat = 0; seat < 2; ++seat) {
    const auto& [first, second] = pegs[size_t(SideOf(seat))];
    if (std::max(first.score, second.score) != board->GetCurrentScoreForPlayer(seat)) return RefreshBoard();
  }
}
void PegBoardController::ShowPegs() {
  const auto [myLow, myHigh] = std::minmax(pegs[0][0].score, pegs[0][1].score);
  const auto [theirLow, theirHigh] = std::minmax(pegs[1][0].score, pegs[1][1].score);
  for (auto* shown : {tracks.Get(), lastStreet.Get()}) {
    shown->mine = myHigh, shown->mineBack = myLow;
    shown->theirs = theirHigh, shown->theirsBack = theirLow;
    shown->carriedSide = carried ? movingSide : -1;
    if (carried) shown->carriedTo = carried->score;
  }
  if (const bool close = std::min(myHigh, theirHigh) >= 90; close != isClose) ComeCloser(close, isOpening ? 0 : .6);
}
void PegBoardController::ComeCloser(bool close, double seconds) {
  isClose = close;
  if (seconds == 0) {
    tracks->Owner().alpha = close ? 0 : 1;
    lastStreet->Owner().alpha = close ? 1 : 0;
    return;
  }
  engine::Fade(tracks->Owner(), close ? 0 : 1, seconds);
  engine::Fade(lastStreet->Owner(), close ? 1 : 0, seconds);
}
void PegBoardController::ShowScore(int side, int score) {
  playerScoreIndicators.at(size_t(side))->SetScore(std::max(score, 0));
}

void PegBoardController::Begin(int playerId, bool higherMoves) {
  movingSide = SideOf(playerId);
  auto& [first, second] = pegs[size_t(movingSide)];
  const bool firstMoves = higherMoves ? first.score >= second.score : first.score <= second.score;
  movingPeg = firstMoves ? &first : &second;
  staticPeg = firstMoves ? &second : &first;
}
void PegBoardController::BeginBonusScoreUpdate(int playerId) {
  Begin(playerId, false);
  playerScoreIndicators.at(size_t(movingSide))->SetBonusActive(true);
}

void PegBoardController::Hop(int from, double seconds) {
  for (auto* shown : {tracks.Get(), lastStreet.Get()}) {
    shown->carriedFrom = from;
    shown->wayLeft = 1;
    engine::Change(*shown, shown->wayLeft, 0.f, seconds * .9).Eased(engine::Ease::InOut);
  }
}

// About half a second, however far it is.
engine::Routine PegBoardController::AnimatePegToScore(Peg& peg) {
  const int from = peg.previousScore, to = peg.score;
  if (from == to) co_return;
  const double step = .5 / std::abs(to - from);
  carried = &peg;
  for (int hole = from;; hole += to > from ? 1 : -1) {
    peg.score = hole;
    ShowPegs();
    if (hole != from) Hop(to > from ? hole - 1 : hole + 1, step);
    if (hole != from && (std::abs(to - from) < 8 || hole % 2 == 0)) SoundManager::PlaySound("pegMove");
    co_await engine::Seconds(step);
    if (hole == to) break;
  }
  carried = nullptr;
  ShowPegs();
}

engine::Routine PegBoardController::ApplyScoreUpdateCoroutine(int targetScore, std::function<void()> handler) {
  if (movingPeg) {
    movingPeg->SetScore(targetScore);
    ShowScore(movingSide, targetScore);
    co_await AnimatePegToScore(*movingPeg);
  }
  if (handler) handler();
}
void PegBoardController::ApplyScoreUpdate(int targetScore, std::function<void()> handler) {
  StartRoutine(ApplyScoreUpdateCoroutine(std::min(targetScore, 121), std::move(handler)));
}
void PegBoardController::EndScoreUpdate() {
  if (!movingPeg) return;
  playerScoreIndicators.at(size_t(movingSide))->SetBonusActive(false);
  LogInfo("[PegBoardController][EndScoreUpdate] - OK, for stage: {}", Name(board->stage));
  movingPeg = staticPeg = nullptr;
}

engine::Routine PegBoardController::Rollback(int targetScore, std::function<void()> handler) {
  if (movingPeg) {
    movingPeg->SetScore(targetScore);
    ShowScore(movingSide, staticPeg->score);
    co_await AnimatePegToScore(*movingPeg);
  }
  if (handler) handler();
}
void PegBoardController::ApplyScoreRollback(int targetScore, std::function<void()> handler) {
  if (movingPeg && targetScore == staticPeg->score) targetScore = movingPeg->previousScore;
  StartRoutine(Rollback(targetScore, std::move(handler)));
}
void PegBoardController::EndScoreRollback() {
  if (movingPeg) movingPeg->previousScore = movingPeg->score;
  EndScoreUpdate();
}

void PegBoardController::ApplyZeroPointCount(int, std::function<void()> handler) {
  movingPeg = staticPeg = nullptr;
  if (handler) handler();
}
}
