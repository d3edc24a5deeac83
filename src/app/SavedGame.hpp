#pragma once
#include <string>

#include "base/counted.hpp"

namespace cribbage {
class GameBoard;

// A game as the text that is kept: JSON with class names, packed with LZF, in Base64.
std::string EncodeSavedGame(const Ptr<GameBoard>& board);
Ptr<GameBoard> DecodeSavedGame(const std::string& text);  // null, with one log line, for what can't be played on

void ReadSavedGame();  // StorageManager::SavedGame, from the preferences
}
