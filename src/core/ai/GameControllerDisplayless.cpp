/*
 * Runs a game from the first move to the end by asking the player of the current seat for a move
 * and applying it. PlayGame builds a classic board, seats the players in the order given and turns
 * the final scores into results by player id. Play also accepts boards with the muggins rule,
 * which need some care around each move.
 */
#include "core/ai/GameControllerDisplayless.hpp"

#include "core/rules/MugginsGameBoard.hpp"

namespace cribbage {
static Ptr<Move> MugginsMove(ICribPlayer& player, MugginsGameBoard& board) {
  board.computerPlayer = &player;  // who counts is asked for its mistakes
  auto move = player.GetBestMove(board);
  // Not every player knows how to mug.
  return move || !board.IsMugStage() ? move : board.GetNoMugMove();
}

bool GameControllerDisplayless::Play(GameBoard& board, std::span<const Ptr<ICribPlayer>> players) {
  auto* muggins = dynamic_cast<MugginsGameBoard*>(&board);
  // The limit keeps players that never finish from looping forever.
  for (int moves = 0; moves < mostMoves; ++moves) {
    // Nobody moves on a finished count, so it is cleared first; the stage is then read afresh.
    if (board.stage == GameStage::CountDone) board.ClearCountMove();
    if (board.stage == GameStage::GameOver) return true;
    ICribPlayer& player = *players[static_cast<size_t>(board.currentPlayer)];
    const auto move = muggins ? MugginsMove(player, *muggins) : player.GetBestMove(board);
    if (!move) return false;
    board.ApplyMove(move);
  }
  return false;
}

std::map<int, GameControllerDisplayless::Result> GameControllerDisplayless::PlayGame(
    const std::vector<Player>& players, const std::map<int, Ptr<ICribPlayer>>& cribPlayerById) {
  const auto board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic, players));
  std::vector<Ptr<ICribPlayer>> seated;
  // An id without a computer player throws here, before any move is made.
  for (auto& player : players) seated.push_back(cribPlayerById.at(player.playerId));
  if (!Play(*board, seated)) throw std::runtime_error("a game between computer players found no end");
  std::map<int, Result> results;
  for (size_t seat = 0; seat < players.size(); ++seat) {
    const int score = board->GetCurrentScoreForPlayer(static_cast<int>(seat));
    // The game is won at 121, so 120 gives a Win of 0.
    results[players[seat].playerId] = {score, score > 120};
  }
  return results;
}
}
