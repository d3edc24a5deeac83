#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/log.hpp"
#include "core/rules/BoardProperties.hpp"

namespace cribbage {
class GameBoard;
class CountMove;
class Move;

// Experience for the results of a game.
struct GamePayout {
  int loss = 0, win = 0, forfeit = 0, skunkBonus = 0, doubleSkunkBonus = 0;
};

// Points of one round for the player's statistics.
struct RoundRecord {
  GameMode gameMode = GameMode::None;
  int difficulty = 0, playPoints = 0, cribPoints = 0, handPoints = 0;
  bool hadCrib = false;
};

// All that the rules ask of the game around them. This one answers as for a new player offline, and serves games
// that nobody watches; the application puts its own in its place.
class GameServices {
 public:
  virtual ~GameServices() = default;

  // Facts.
  virtual bool CardSorting() { return false; }
  virtual int TutorialGame29HandRound() { return 0; }
  virtual int TutorialGameStartScoreCount(int defaultValue) { return defaultValue; }
  virtual bool TutorialGoldenHandDealEnabled() { return false; }
  virtual bool IsGuidedTutorial() { return false; }
  virtual bool IsTutorialFinished() { return true; }
  virtual int& TutorialOpponentStep();  // how many scripted cards the computer has played
  virtual bool LocalFlag(std::string_view) { return false; }
  virtual void SetLocalFlag(std::string_view, bool) {}
  virtual Json LocalValue(std::string_view) { return nullptr; }  // null for none
  virtual void SetLocalValue(std::string_view, Json) {}
  virtual GamePayout Payout(int) { return {}; }
  virtual int64_t Level() { return 1; }
  virtual int64_t AwardedXP() { return 0; }
  virtual double ExpMultiplier() { return 1; }
  virtual int ActiveExperiencePerks() { return 0; }
  virtual int64_t ClubExperienceBonus(int64_t) { return 0; }
  virtual std::vector<int> ItemsUnlockedAtLevel(int64_t) { return {}; }
  virtual std::string Text(std::string_view key) { return std::string(key); }
  virtual void OverrideScores(GameBoard&) {}  // of test builds

  // Results.
  virtual void PlayerScored(const GameBoard&, int) {}
  virtual void BestHandCounted(const CountMove&) {}
  virtual void RecordRound(const RoundRecord&) {}
  virtual void RecordGameStatistics(const GameBoard&) {}
  virtual void LogScoreActions(const ScoreActionStats&, const GameBoard&) {}
  virtual bool AddExperience(int64_t) { return false; }  // whether the level rose
  virtual void SetLastGameState(bool) {}
  virtual void UpdatePlayerSkill(const GameBoard&) {}
  virtual void FillPiggyBank(const GameBoard&) {}
  virtual void TrackDeviatedMoves(const GameBoard&) {}
  virtual void LogCompletedFirstDiscard() {}
  virtual void LogCompletedFirstRound() {}
  virtual void LogCompletedFirstGame(const GameBoard&) {}
  template <std::invocable F>
  void LogGamePlay(F text) {
    if (HearsGamePlay()) WriteGamePlay(text());
  }

  // Notifications and saving.
  virtual void Post(const GameBoard&, std::string_view, Saved&) {}
  virtual void SaveGame(GameBoard&) {}

 protected:
  virtual bool HearsGamePlay() { return false; }
  virtual void WriteGamePlay(const std::string&) {}
};

GameServices& Services();
GameServices* SetServices(
    GameServices* services);  // of this thread; null for the headless ones; returns the one before
}
