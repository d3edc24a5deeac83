#pragma once
#include <optional>
#include <vector>

#include "app/assets/AssetIds.hpp"

namespace cribbage {
// How often a guest is asked to log in, and on which screen.
struct FacebookLoginRequest {
  static constexpr auto TestDefault = "Default", DefaultFBPromptPrefabName = "FullScreenWhite";
  static bool RuleForShowFBPromptDialog(bool isLevelUp) { return isLevelUp || IsNewLoginRequestEnadled(); }
  static bool IsNewLoginRequestEnadled() { return !intervalArray().empty(); }
  static bool CanShowGuestLoginConfirmationDialog();
  static GeneralUIAssetId GetLoginScrinVersionPrefabName();

  // Whether it is too early, so long after the last of so many displays.
  static bool SkipPrompt(double seconds, int count, const std::vector<int>& cooldownInMinutes = intervalArray());

 private:
  static const std::vector<int>& intervalArray();  // read once
};
}
