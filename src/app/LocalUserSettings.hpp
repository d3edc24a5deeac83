#pragma once
#include "app/DeviceLanguage.hpp"
#include "app/Setting.hpp"
#include "app/records/SpecialOfferSeason.hpp"

namespace cribbage {
// Single values that this device keeps, for all or for the player who is logged in.
struct LocalUserSettings {
  static constexpr Setting<int> CountPlayedGames185Build{"CountPlayedGames185Build"};
  static constexpr Setting<int> GamesPlayedAtLastUnlock{"GamesPlayedAtLastUnlock", kOfPlayer};
  static constexpr Setting<bool> isAnalyticsLoggingEnabled{"isAnalyticsLoggingEnabled"};
  static constexpr Setting<bool> hasHintedProfileStats{"hasHintedProfileStats", kOfPlayer};
  static constexpr Setting<bool> forceDisplayBanners{"forceDisplayBannerAds"};
  static constexpr Setting<OptionalText> lastPlayFabTitleId{"lastPlayFabTitleId"};
  static constexpr Setting<OptionalText> activeDailyGoal{"activeDailyGoal", kOfPlayer};
  static constexpr Setting<OptionalText> lastActiveDailyGoal{"lastActiveDailyGoal", kOfPlayer};
  static constexpr Setting<OptionalText> ActiveTemporaryGoal{"activeTemporaryGoal", kOfPlayer};
  static constexpr Setting<OptionalText> LastActiveTemporaryGoal{"lastActiveTemporaryGoal", kOfPlayer};
  static constexpr Setting<OptionalText> WeeklyGoalDifficulty{"weeklyGoalDifficulty", kOfPlayer};
  static constexpr Setting<OptionalText> lastSelectedTabPanel{"lastSelectedTabPanel"};
  static void RemoveAllTemporarySavedData();

  static DeviceLanguage PreferredLanguage();
  static void SetPreferredLanguage(DeviceLanguage language);
  static std::optional<SpecialOfferSeason> OverrideSeason();
  static void SetOverrideSeason(std::optional<SpecialOfferSeason> season);
  static int GetTestBucket(const std::string& testName);  // -1: in none yet
  static void SetTestBucket(const std::string& testName, int bucket);

  static constexpr Setting<bool> hasPaid{"PAID_USER", kOfPlayer};
  static constexpr Setting<OptionalText> nameAtApple{"StorageManager:AppleuserName", kOfPlayer};

  static bool HasLoggedInToFacebook();
  static void SetHasLoggedInToFacebook(bool value);
  static bool IsNoAdsPurchased();
  static void SetIsNoAdsPurchased(bool value);
  static bool IsPurchaseRestored();
  static void SetIsPurchaseRestored(bool value);
  static int64_t LastFacebookLoginPromptSession();
  static void SetLastFacebookLoginPromptSession(int64_t session);
  static bool FTUEFacebookLoginDisplayed();
  static void SetFTUEFacebookLoginDisplayed(bool value);

  static const char* GetIOSVersion();

  // Whether the current player is the one who installed this build.
  struct NewUserCheck {
    static constexpr Setting<OptionalText> InstallPlayFabID{"userInstallID"};
    static constexpr Setting<bool> IsNewUserFor185Builds{"NewUserInstall"};
    static bool CheckAtNewUser(const std::string& playerId);
    static void RecordInstall(const std::string& playerId);  // without one yet: the next one that is checked
  };
  static constexpr NewUserCheck newUserCheck{};
};
}
