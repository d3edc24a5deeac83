#pragma once
#include <string_view>

namespace cribbage {
struct ConsentServiceABTestStringHolder {
  static constexpr std::string_view INTRO_ANIMATION_LOCATION = "IntroAnimation";
};
// FIXME: asks for no consent yet.
struct ConsentServiceManager {
  static void ShowConsentFlowByPlace(std::string_view) {}
};
struct ApplovinGDPRDialog {
  static inline bool IsActive = false;
};
}
