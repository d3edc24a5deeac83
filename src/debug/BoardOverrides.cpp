/*
 * Keeps a tester's starting scores in the preferences, under keys made of the mode's name and a
 * suffix. SaveFor writes them, and ApplyOverridesToBoard puts them on a board of that mode if the
 * switch is on and there are at least two scores.
 */
#include "debug/BoardOverrides.hpp"

#include "core/rules/GameBoard.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
using engine::Preferences;
static std::string OverrideKey(GameMode mode, std::string_view suffix) {
  return fmt::format("{}:{}", Name(mode), suffix);
}

BoardOverrides BoardOverrides::OverridesForBoard(const GameBoard& board) {
  const GameMode mode = board.configuration.gameMode;
  if (!IsOn(mode)) return {};
  const auto score = [mode](std::string_view name) {
    // Stored values are held between 0 and 121, so a 200 becomes 121.
    return std::clamp(Preferences::Int(OverrideKey(mode, name)), 0, 121);
  };
  return {true, score("p1"), score("p1p"), score("p2"), score("p2p")};
}
void BoardOverrides::ApplyOverridesToBoard(GameBoard& board) {
  const auto set = OverridesForBoard(board);
  if (!set.enabled || board.currentScores.size() < 2) return;
  board.currentScores[0] = set.p1, board.previousScores[0] = set.p1p;
  board.currentScores[1] = set.p2, board.previousScores[1] = set.p2p;
}
void BoardOverrides::SaveFor(GameMode mode) const {
  Preferences::Set(OverrideKey(mode, "override"), int(enabled));
  for (auto [name, score] : {std::pair{"p1", p1}, {"p1p", p1p}, {"p2", p2}, {"p2p", p2p}})
    Preferences::Set(OverrideKey(mode, name), score);
}
bool BoardOverrides::IsOn(GameMode mode) { return Preferences::Int(OverrideKey(mode, "override")) == 1; }
// Only the switch goes; the saved scores stay but have no effect while it is off.
void BoardOverrides::Clear(GameMode mode) { Preferences::Delete(OverrideKey(mode, "override")); }
}
