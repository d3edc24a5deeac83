#include "base/log.hpp"
#include "base/temporary_folder.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/files.hpp"
#include "engine/window.hpp"
#include "engine/world.hpp"
#include "goals/ui/FirstTimeChallengeHints.hpp"
#include "robot/Evening.hpp"
#include "table/game/GameContainer.hpp"
#include "tools/command.hpp"

namespace cribbage {
// The player is to lay a card, and there is something to see.
static bool IsWorthSeeing() {
  constexpr int kSomeCards = 3, kSomeRounds = 4;
  const auto* table = engine::TheWorld().FindFirst<GameContainer>();
  const auto* board = table ? table->Board() : nullptr;
  return board && table->UserInputEnabled() && board->IsMyTurn() && board->stage == GameStage::PlayCards &&
         board->discardPile->Count() >= kSomeCards && board->DealCount() >= kSomeRounds;
}
}

COMMAND(pictures, "pictures", "plays until lobby and table are worth seeing, and draws the README's pictures anew") {
  using namespace cribbage;
  constexpr float kScale = .4f;
  const TemporaryFolder folder;
  Log::SetListener(Log::ToTerminal, LogKind::Error);
  engine::Window window({.width = 2400, .height = 1350, .hidden = true, .driver = "software"});
  const auto draw = [&](const char* file) {
    engine::WriteFile(file, engine::EncodeJpeg(engine::Shrunk(window.Capture(), kScale)));
  };
  Evening evening({"--data", folder.path, "--seed", "1", "--video", "watched"});
  bool hasTable = false;
  const auto atFrameEnd = engine::TheWorld().frameEnded.Subscribe([&] {
    if (!hasTable && IsWorthSeeing()) draw("docs/table.jpg"), hasTable = true;
  });
  evening.PlayGames(4);
  if (auto* landlord = engine::TheWorld().FindFirst<FirstTimeHint>()) landlord->Dismiss(), engine::Robot().Wait(1);
  draw("docs/lobby.jpg");
  return 0;
}
