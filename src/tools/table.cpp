#include "app/AppController.hpp"
#include "base/log.hpp"
#include "base/random.hpp"
#include "base/temporary_folder.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "engine/files.hpp"
#include "engine/time.hpp"
#include "robot/TableRobot.hpp"
#include "table/tutorial/GuidedTutorialController.hpp"
#include "table/tutorial/TutorialController.hpp"
#include "tools/command.hpp"

using namespace cribbage;

static Ptr<GameBoard> NewGame(const std::string& mode) {
  if (mode != "First") return GameBoard::BoardWithConfiguration(GameConfiguration(Parse<GameMode>(mode)));
  const auto first = New<FirstGameBoard>(GameConfiguration(GameMode::Classic));
  first->SetExperienced(false);
  return first;
}

COMMAND(play,
        "play MODE|First [--games N] [--seed S] [--hurry] [--with VARIABLE=VALUE,..] [--pictures FOLDER [--from "
        "SECONDS] [--size "
        "WxH] [--film]]",
        "plays whole games at the table as a finger would, and names where one stands still, with --hurry by one that "
        "taps while it can only watch; of the first game without "
        "--with it follows the guide, and draws each of its steps") {
  const std::string pictures = arguments.Option("--pictures");
  int width = 1280, height = 800;
  if (std::sscanf(arguments.Option("--size", "1280x800").c_str(), "%dx%d", &width, &height) != 2)
    throw tools::UsageError("--size needs 1280x800");
  const double from = double(arguments.Number("--from", 0));
  const long games = arguments.Number("--games", 1), seed = arguments.Number("--seed", 1);
  const bool hurries = arguments.Flag("--hurry");
  const bool film = arguments.Flag("--film");
  const std::string with = arguments.Option("--with");
  if (arguments.Count() != 1) throw tools::UsageError("Which mode?");
  const bool guided = arguments[0] == "First" && with.empty();
  VariableManager::Serve(guided ? "tutorialType=GuidedCharacter,ftueQuestionVariant=Landlord" : with);
  base::Log::SetListener(base::Log::ToTerminal, base::LogKind::Warning);
  engine::Robot robot;
  if (!pictures.empty()) engine::TheScreen().Resize(width, height);
  const base::TemporaryFolder folder;
  engine::SetDataFolder(folder.path);
  TableRobot::StartServices();
  TableRobot player(robot);
  player.hurries = hurries;
  int picture = 0;
  for (long game = seed; game < seed + games; ++game) {
    Rng().Seed(uint64_t(game));
    const auto board = NewGame(arguments[0]);
    AppController::StartGame(board);
    int step = -1;
    const double start = engine::TheClock().Real();
    player.PlayUntil([&] {
      const auto& guide = TutorialController::guidedTutorialController;
      if (guide && guide->ShowsStep(TutorialController::GuidedStep) &&
          std::exchange(step, TutorialController::GuidedStep) != TutorialController::GuidedStep && !pictures.empty()) {
        robot.Wait(1);
        robot.Picture(fmt::format("{}/step-{:02}.png", pictures, step), width, height);
      }
      for (int i = 0; i < (film ? 5 : guided ? 0 : 1) && !pictures.empty() && engine::TheClock().Now() >= from; ++i) {
        robot.Picture(fmt::format("{}/{:04}.png", pictures, picture++), width, height);
        if (film) robot.Wait(.05);
      }
      return AppController::ActiveGame() != board.get();
    });
    fmt::print("game {}: {} : {} after {:.0f} s\n", game, board->currentScores[0], board->currentScores[1],
               engine::TheClock().Real() - start);
  }
  return 0;
}
