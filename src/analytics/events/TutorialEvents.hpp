/*
 * Declares static reporters for the first run and the tutorials, with the first-run rule kept in
 * two private helpers that the Log_Tutorial methods share.
 */
#pragma once
#include "analytics/events/EventPipeline.hpp"

namespace cribbage {
class GameBoard;
struct GameConfiguration;

// The first run and the tutorials. Log_Tutorial_* send only while the first run lasts.
struct TutorialEvents : EventPipeline {
  static void Log_Tutorial_StartIntroAnimation();
  static void Log_Tutorial_FirstGameStarted();
  static void Log_Tutorial_CompletedFirstDiscard();
  static void Log_Tutorial_CompletedFirstRound();
  static void Log_Tutorial_CompletedFirstGame(const GameBoard& board);
  static void Log_Tutorial_CollectedMedal();
  static void Log_Tutorial_InstantComplete();
  static void Log_Tutorial_ReachedConfig();
  static void Log_Tutorial_StartedNewGame(const GameConfiguration& configuration);
  // Sends only for totals up to 5 medals within three days of the first session.
  static void Log_CollectedMedal_DuringFirst3Days();

  static void Log_FTUE_HowToPlaySlideViewed(std::string_view typePopup, std::string_view slide);
  static void Log_HowToPlaySlideSkipped(std::string_view typePopup, std::string_view slideIndex);
  static void LogTutorialPromptDialogSkipped();
  // Does nothing outside the first run. A result that contains Skip also sets the tutorialSkipped
  // flag.
  static void Log_FTUESkipResult(std::string_view result);
  static void Log_FTUEDeviatedMoves(int count);
  static void Log_TutorialType(std::string_view type);
  static void Log_GuidedTutorialStep(std::string_view step, std::string_view progress);
  // The caller names the event; DeltaDNAEventFactory has an entry for FTUE_skill_question.
  static void FTUE_Skill_Question(const std::string& eventName, std::string_view answer);
  static void ProfileOnboardingCreateNameOutcome(bool generated);
  // popupName comes without the ending Popup, which is added on sending.
  static void LogPopupAcceptDismissResult(const std::string& popupName, bool accepted);
  static void PromptConsentFlowEvent(const Json& parameters);

 private:
  // Sends on each call, unlike SendOnceInFirstRun.
  static void SendInFirstRun(const Event& event);
  static void SendOnceInFirstRun(const Event& event, const Json& parameters = {});  // in the life of an installation
};
}
