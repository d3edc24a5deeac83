#pragma once
#include <string_view>

#include "app/AnalyticsSystem.hpp"
#include "app/Service.hpp"
#include "base/archive.hpp"

namespace cribbage {
class GameBoard;

// Tells what players do.
// FIXME: nothing is sent until analytics are built.
class AnalyticsManager : public ReadyService, public AnalyticsSystem {
 public:
  static bool IsRunningFTUE();
  static void SetIsRunningFTUE(bool running);
  static void Log_Tutorial_StartIntroAnimation() {}
  static void Log_Tutorial_FirstGameStarted() {}
  static void Log_Tutorial_CompletedFirstDiscard() {}
  static void Log_Tutorial_CompletedFirstRound() {}
  static void Log_Tutorial_CompletedFirstGame(const GameBoard&) {}
  static void Log_ReviewResult(std::string_view, std::string_view) {}
  static void Log_Game_GameOver(const GameBoard&) {}
  static void Log_Game_RoundOver(const GameBoard&) {}
  static void Log_Game_Abandoned(std::string_view) {}
  static void LogDifficultyUnlocked(std::string_view) {}
  static void Log_NavigateToLobby() {}
  static void Log_HowToPlaySlideViewed(std::string_view) {}
  static void Log_HowToPlaySlideSkipped(std::string_view) {}
  static void Log_CreatedGame(const GameBoard&) {}
  static void Log_Tutorial_StartedNewGame() {}
  static void Log_PlayNowButtonPressed(std::string_view) {}
  static void FTUE_Skill_Question(std::string_view, std::string_view) {}
  static void CVA_DoubleXP_Offered(std::string_view) {}
  static void Log_ABTestStart(const std::string&, const std::string&) {}
  static void Log_PlayFab_ABTestJoin(const std::string&, int, const std::string&, const Json&) {}
  static void LogPopupAcceptDismissResult(std::string_view, bool) {}
};
}
