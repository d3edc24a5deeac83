#pragma once
#include <string_view>

#include "base/event.hpp"

namespace cribbage {
// Where the player may be asked.
struct ConsentServiceABTestStringHolder {
  static constexpr std::string_view EMPTY = "", INTRO_ANIMATION_LOCATION = "IntroAnimation",
                                    LOGINSCREEN_LOCATION = "LoginScreen", NO_IDFA = "NoIDFA",
                                    PUSH_PRE_IDFA_POSITION = "PreIDFA", PUSH_POST_IDFA_POSITION = "PostIDFA",
                                    POST_TUTORIAL_POSITION = "PostTutorial", LOBBY_POSITION = "StartLobby";
};

// Asks for reminders, for recognising the device, and for ads that are chosen for the player.
struct ConsentServiceManager {
  static void ShowConsentFlowByPlace(std::string_view place);  // nobody waits for it
  static bool HasGdprConsent();
  static void SetHasGdprConsent(bool given);
  static inline Event<> GdprConsentGiven;
  static void PromptConsentFlowEvent();  // reports the answers, once for each player
};
}
