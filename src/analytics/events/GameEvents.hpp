/*
 * Declares the static calls that report a game from its creation to its end, along with the
 * scoring dialogs and power-ups. Those that take a board read moves, scores and settings from it
 * during the call, so the board must still hold them at that moment. Nothing is kept here between
 * calls.
 */
#pragma once
#include "analytics/events/EventPipeline.hpp"
#include "core/rules/BoardProperties.hpp"

namespace cribbage {
class GameBoard;
struct GameConfiguration;

// What happens at the table.
struct GameEvents : EventPipeline {
  static void Log_CreatedGame(const GameBoard& board);
  static void Log_Game_NewConfig(const GameConfiguration& configuration);
  static void Log_Game_RoundOver(const GameBoard& board);
  static void Log_Game_GameOver(const GameBoard& board);  // by the end of every game itself, once
  static void Log_Game_Abandoned(std::string_view cause);
  static void Log_ScoreActions(const ScoreActionStats& actions, const GameBoard& board);
  static void GP_MarginOfVictory(int margin);

  static void Game_RoundOver_ScoreBreakdownTapped();
  static void OptInPopupPlayerAction(std::string_view result);
  static void SkipButtonAction();
  static void DetailedSummuryCheckBoxAction(std::string_view result);
  static void DetailedScoreHowToPlayAction(std::string_view result);

  static void Log_GoldenHand_Used(int handScore, int previousHandScore);
  static void Log_Powerup_Used(PowerupType type);  // at the table
  static void PowerUpUsed(PowerupType type);       // taken from the player's own
  static void PowerupManager_OnPowerupUsed(const std::string& itemId, int remainingUses);

 private:
  // Calls LogEvent without a guard, so it must run inside the SafeInvoke of its caller.
  static void SendMilestones(const GameBoard& board);
};
}
