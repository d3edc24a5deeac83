#pragma once
#include <optional>
#include <string>
#include <vector>

namespace cribbage {
class GameBoard;

struct DiscardHintLevel {
  int minLevel = 0, maxLevel = -1;  // -1: for all above
};

// Knows which two cards to lay away, and which players may ask.
class DiscardHandHint {
 public:
  static constexpr auto DEFAULT = "Default";
  using Codes = std::vector<std::string>;
  static bool CanUseDiscardHandHint();
  static bool HintInventoryItemEnabled();  // else it is free
  static Codes GetDiscardCard(const GameBoard& board);
  static std::optional<DiscardHintLevel> ParseLevels(std::string text);  // "[3/-1]"; none for anything else

 private:
  static bool CheckForFirstGame(const GameBoard& board);
  static Codes GetTutorialDiscardCard(const GameBoard& board);
  static inline std::optional<DiscardHintLevel> discardHintLevel;
};
}
