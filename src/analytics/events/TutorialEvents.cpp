/*
 * Reports the steps of a new player's first run, the tutorials and the first dialogs. Steps tied
 * to the first run pass through helpers that ask IsRunningFTUE, one sending on each call and one
 * just once for each event name; others go to the pipeline whatever the state. Besides sending, a
 * finished first game is told to AttributionManager, and a skip sets a flag in PlayFabManager.
 */
#include "analytics/events/TutorialEvents.hpp"

#include "analytics/AttributionManager.hpp"
#include "app/SessionManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "core/rules/GameBoard.hpp"
#include "progression/LeagueManager.hpp"

namespace cribbage {
void TutorialEvents::SendInFirstRun(const Event& event) {
  if (IsRunningFTUE()) Send(event, {});
}
// SafeInvokeOnce goes by the event's name, so two calls with one name count as the same event even
// when their parameters differ.
void TutorialEvents::SendOnceInFirstRun(const Event& event, const Json& parameters) {
  if (IsRunningFTUE())
    SafeInvokeOnce(
        event.name, [&] { LogEvent(event.name, parameters); }, event.reporter);
}

void TutorialEvents::Log_Tutorial_StartIntroAnimation() { SendInFirstRun("FTUE_StartIntroAnimation"); }
void TutorialEvents::Log_Tutorial_FirstGameStarted() { SendInFirstRun("FTUE_FirstGameStarted"); }
void TutorialEvents::Log_Tutorial_CompletedFirstDiscard() { SendOnceInFirstRun("FTUE_CompletedFirstDiscard"); }
void TutorialEvents::Log_Tutorial_CompletedFirstRound() { SendOnceInFirstRun("FTUE_CompletedFirstRound"); }
void TutorialEvents::Log_Tutorial_CompletedFirstGame(const GameBoard& board) {
  SendOnceInFirstRun("FTUE_CompletedFirstGame",
                     {{"win", board.iWon()}, {"experienced", board.properties.isExperienced}});
  // Asked apart from the event above, so attribution follows the first run alone and not the once
  // rule.
  if (IsRunningFTUE()) AttributionManager::TrackEvent(AttributionEventType::FTUE_GameOver);
}
void TutorialEvents::Log_Tutorial_CollectedMedal() { SendOnceInFirstRun("FTUE_CollectedMedal"); }
void TutorialEvents::Log_Tutorial_InstantComplete() { SendOnceInFirstRun("FTUE_InstantComplete"); }
void TutorialEvents::Log_Tutorial_ReachedConfig() { SendOnceInFirstRun("FTUE_ReachedConfig"); }
void TutorialEvents::Log_Tutorial_StartedNewGame(const GameConfiguration& configuration) {
  SendOnceInFirstRun("FTUE_NewGame",
                     {{"difficulty", configuration.DifficultyString()}, {"session", SessionManager::SessionCount()}});
}

void TutorialEvents::Log_CollectedMedal_DuringFirst3Days() {
  SafeInvoke([] {
    const auto& info = LeagueManager::Info();
    const auto* current = info.current();
    // Leaves the lambda for SafeInvoke to deal with; nothing is logged without a league to compare
    // with.
    if (!current) throw std::runtime_error("no league");
    int medals = info.medalCount;
    // Adds the medals of leagues up to and including the current one to medalCount: 2 there and 3
    // in those leagues make 5.
    for (auto& league : LeagueManager::AvailableLeagues())
      if (league.difficulty <= current->difficulty) medals += league.medals();
    const auto since = engine::TheClock().UtcNow() - PlayFabManager::FirstSessionDateTime();
    // Both limits are inclusive, so 5 medals log d0_collectedMedal_5 and 6 log nothing.
    if (medals <= 5 && since <= std::chrono::days(3)) LogEvent(fmt::format("d0_collectedMedal_{}", medals));
  });
}

void TutorialEvents::Log_FTUE_HowToPlaySlideViewed(std::string_view typePopup, std::string_view slide) {
  // A popup Rules and slide 2 give FTUE_HowToPlay_Rules_Slide2_Viewed.
  Send(fmt::format("FTUE_HowToPlay_{}_Slide{}_Viewed", typePopup, slide), {});
}
void TutorialEvents::Log_HowToPlaySlideSkipped(std::string_view typePopup, std::string_view slideIndex) {
  Send("FTUE_HowToPlay_Slide_Skiped", {}, "typePopup ", typePopup, "slideIndex", slideIndex);  // with that blank
}
void TutorialEvents::LogTutorialPromptDialogSkipped() { Send("FTUE_HowToPlay_Skipp", {}); }
void TutorialEvents::Log_FTUESkipResult(std::string_view result) {
  if (!IsRunningFTUE()) return;
  // Skip may stand anywhere in the result, but case counts. The flag is set before the event is
  // sent.
  if (result.find("Skip") != result.npos) PlayFabManager::SetFlag("tutorialSkipped", true);
  Send("ftue_skip", {}, "ftueSkipResult", result);
}
void TutorialEvents::Log_FTUEDeviatedMoves(int count) {
  if (IsRunningFTUE()) Send("ftueDeviatedMoves", {}, "ftueDeviatedMoves", count);
}
void TutorialEvents::Log_TutorialType(std::string_view type) { Send("tutorialType", {}, "tutorialType", type); }
void TutorialEvents::Log_GuidedTutorialStep(std::string_view step, std::string_view progress) {
  Send("ftueProgression", {}, "ftueProgressionStepName", step, "ftueProgressionStepProgress", progress);
}
void TutorialEvents::FTUE_Skill_Question(const std::string& eventName, std::string_view answer) {
  Send(eventName, {}, "Result", answer);
}
void TutorialEvents::ProfileOnboardingCreateNameOutcome(bool generated) {
  Send("CreateNameOutcome", {}, "createNameOutcome", generated ? "generate" : "create");
}
void TutorialEvents::LogPopupAcceptDismissResult(const std::string& popupName, bool accepted) {
  // The ending matters: DeltaDNAEventFactory accepts names that end in Popup, so Rate becomes
  // RatePopup and is passed on unchanged.
  Send(popupName + "Popup", {}, "popupResult", accepted ? "accept" : "dismiss");
}
void TutorialEvents::PromptConsentFlowEvent(const Json& parameters) {
  SafeInvoke([&] { LogEvent("ftuePromptResult", parameters); });
}
}
