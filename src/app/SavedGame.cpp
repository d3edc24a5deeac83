#include "app/SavedGame.hpp"

#include "app/AppController.hpp"
#include "app/JoinedRecord.hpp"
#include "app/StorageManager.hpp"
#include "base/base64.hpp"
#include "base/compression.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "engine/time.hpp"

namespace cribbage {
std::string EncodeSavedGame(const Ptr<GameBoard>& board) { return ToBase64(PackLzf(ToText(board, TaggedForm))); }

Ptr<GameBoard> DecodeSavedGame(const std::string& text) {
  if (text.empty()) return {};
  try {
    Ptr<GameBoard> board;
    const auto problems = FromText(UnpackLzf(FromBase64(text)), board, TaggedForm);
    if (board && board->VerifyBoard()) return board;
    LogWarning("BoardFromJson:Deserialized game board invalid{}", problems.empty() ? "" : ": " + problems.front());
  } catch (const std::exception& error) {
    LogWarning("The saved game can't be read: {}", error.what());
  }
  return {};
}

static const std::string kSavedGame = "localSavedGame";
static JoinedRecord::Value NewerGame(const JoinedRecord::Value& own, const JoinedRecord::Value& other) {
  const auto game = [](auto& value) { return DecodeSavedGame(std::get<std::string>(value)); };
  const auto mine = game(own), more = game(other);
  if (!more || dynamic_cast<FirstGameBoard*>(more.get())) return own;  // he has learnt the game already
  return mine && mine->properties.lastSavedDate > more->properties.lastSavedDate ? own : other;
}
static const JoinedRecord joinedGame{kSavedGame.c_str(), NewerGame};
static Ptr<GameBoard>& HeldGame() {
  static auto& held = *new Ptr<GameBoard>;
  return held;
}
static Ptr<GameBoard> Lasting(GameBoard* board) { return board && board->stage != GameStage::Ended ? board : nullptr; }
static void WriteGame(const Ptr<GameBoard>& board, const std::string& key) {
  if (board) board->properties.lastSavedDate = engine::ToIso(engine::TheClock().UtcNow());
  engine::Preferences::Set(key, board ? EncodeSavedGame(board) : std::string());
}
void ReadSavedGame() { HeldGame() = DecodeSavedGame(engine::Preferences::Text(kSavedGame)); }

GameBoard* StorageManager::SavedGame() {
  LocalValue("");  // reads everything on first use
  return HeldGame().get();
}
void StorageManager::SaveGame(GameBoard* board) {
  SavedGame();  // read later, it would replace this one
  HeldGame() = Lasting(board);
  WriteGame(HeldGame(), kSavedGame);
}
void StorageManager::SaveGameWithPrefix(GameBoard* board, const std::string& prefix) {
  if (prefix.empty()) return SaveGame(board);
  WriteGame(Lasting(board), prefix + kSavedGame);
}
Ptr<GameBoard> StorageManager::TryLoadSaveBoardGameWithPrefix(const std::string& prefix) {
  return DecodeSavedGame(engine::Preferences::Text(prefix + kSavedGame));
}
void StorageManager::Save() {
  engine::Preferences::Save();
  SaveCurrentGame();
}
void StorageManager::SaveCurrentGame() {
  if (auto* board = AppController::ActiveGame()) board->SaveGame();
}
}
