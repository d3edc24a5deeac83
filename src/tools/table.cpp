#include "app/AppController.hpp"
#include "base/log.hpp"
#include "base/random.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/time.hpp"
#include "robot/TableRobot.hpp"
#include "tools/command.hpp"

using namespace cribbage;

COMMAND(play, "play MODE [--games N] [--seed S] [--pictures FOLDER [--from SECONDS] [--size WxH] [--film]]",
        "plays whole games at the table as a finger would, and names where one stands still") {
  const std::string pictures = arguments.Option("--pictures");
  int width = 1280, height = 800;
  if (std::sscanf(arguments.Option("--size", "1280x800").c_str(), "%dx%d", &width, &height) != 2)
    throw tools::UsageError("--size needs 1280x800");
  const double from = double(arguments.Number("--from", 0));
  const long games = arguments.Number("--games", 1), seed = arguments.Number("--seed", 1);
  const bool film = arguments.Flag("--film");
  if (arguments.Count() != 1) throw tools::UsageError("Which mode?");
  base::Log::SetListener(base::Log::ToTerminal, base::LogKind::Warning);
  engine::Robot robot;
  TableRobot::StartServices();
  TableRobot player(robot);
  int picture = 0;
  for (long game = seed; game < seed + games; ++game) {
    Rng().Seed(uint64_t(game));
    const auto board = GameBoard::BoardWithConfiguration(GameConfiguration(Parse<GameMode>(arguments[0])));
    AppController::StartGame(board);
    player.PlayUntil([&] {
      for (int i = 0; i < (film ? 5 : 1) && !pictures.empty() && engine::TheClock().Now() >= from; ++i) {
        robot.Picture(fmt::format("{}/{:04}.png", pictures, picture++), width, height);
        if (film) robot.Wait(.05);
      }
      return AppController::ActiveGame() != board.get();
    });
    fmt::print("game {}: {} : {} after {:.0f} s\n", game, board->currentScores[0], board->currentScores[1],
               engine::TheClock().Now());
  }
  return 0;
}
