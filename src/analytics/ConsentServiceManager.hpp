/*
 * Provides the names used around consent; IsActive is a reference, so setting it changes
 * WebView::keepsTimeStopped itself.
 */
#pragma once
#include <string_view>

#include "ui/web/WebView.hpp"

namespace cribbage {
struct ConsentServiceABTestStringHolder {
  static constexpr std::string_view INTRO_ANIMATION_LOCATION = "IntroAnimation";
};
// FIXME: asks for no consent yet.
struct ConsentServiceManager {
  static void ShowConsentFlowByPlace(std::string_view) {}
};
struct ApplovinGDPRDialog {
  static inline bool& IsActive = WebView::keepsTimeStopped;
};
}
