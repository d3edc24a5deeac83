#pragma once
#include "base/archive.hpp"

namespace cribbage {
ENUMERATION(InGameProfileScreenVariant, Disable, GameHUD)
ENUMERATION(InGameChallengeScreenVariant, GameHUD, Disable, SideMenu)
ENUMERATION(ProfileWindowTab, Info, Customization, Achievements, Lumora)
ENUMERATION(ProfileWindowTabState, Hidden, Enabled, Disabled)

// Where the profile's features show up elsewhere.
struct HudConfig {
  cribbage::InGameProfileScreenVariant InGameProfileScreenVariant{};
  cribbage::InGameChallengeScreenVariant InGameChallengeScreenVariant{};
  bool ToastMessagesEnabled = false, BreadcrumbsEnabled = false;
  void Fields(Archive& a);
};

// One way to switch on the player profile; without any it is off.
struct PlayerProfileConfig {
  bool PlayerProfileEnabled = false;
  std::map<ProfileWindowTab, ProfileWindowTabState> TabsConfig;
  std::map<std::string, int> StatisticsUnlockLevel;
  cribbage::HudConfig HudConfig;
  void Fields(Archive& a);
};
}
