#include "debug/BoardOverrides.hpp"

#include "core/rules/GameBoard.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
void BoardOverrides::ApplyOverridesToBoard(GameBoard& board) {
  using engine::Preferences;
  const std::string mode(Name(board.configuration.gameMode));
  if (Preferences::Int(mode + ":override") != 1 || board.currentScores.size() < 2) return;
  for (size_t seat : {0, 1}) {
    const auto key = fmt::format("{}:p{}", mode, seat + 1);
    board.currentScores[seat] = std::clamp(Preferences::Int(key), 0, 121);
    board.previousScores[seat] = std::clamp(Preferences::Int(key + "p"), 0, 121);
  }
}
}
