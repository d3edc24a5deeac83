#include "app/SavedGame.hpp"
#include "app/StorageManager.hpp"
#include "base/random.hpp"
#include "base/temporary_folder.hpp"
#include "core/ai/CribPlayerRandom.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/preferences.hpp"
#include "tools/bench.hpp"

namespace tools {
using namespace cribbage;

// A game is largest after the last count of a round.
void BenchSave() {
  Rng().Seed(1);
  auto board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic));
  for (CribPlayerRandom player; board->stage != GameStage::CountDone;) board->ApplyMove(player.GetBestMove(*board));

  const TemporaryFolder folder;
  engine::Preferences::Open(folder.path / "preferences.db");
  const auto text = EncodeSavedGame(board);
  fmt::print("{:60} {:9} bytes\n", "a saved game", text.size());
  Print("saving the game after the last count", Median(500, [&] { StorageManager::SaveGame(board.get()); }));
  Print("reading it", Median(500, [&] { DecodeSavedGame(text); }));
  Print("setting a local value", Median(500, [n = 0]() mutable { StorageManager::SetLocalValue("value", ++n); }));
  Print("writing the changes of a frame to the disk", Median(500, [&] {
          StorageManager::SaveGame(board.get());
          engine::Preferences::Save();
        }));
  engine::Preferences::Close();
}
}
