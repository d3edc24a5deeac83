#include "progression/profile/ProfileStats.hpp"

#include "app/LocalUserSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerData.hpp"
#include "app/StartArguments.hpp"
#include "backend/AccountSetting.hpp"
#include "backend/PlayFabManager.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/LevelManager.hpp"
#include "progression/StatisticsManager.hpp"
#include "progression/social/FacebookManager.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
REGISTER(GameModeStats)
REGISTER(ProfileStats)
SCREEN(statistics, "the player's figures while the profile is switched off") { engine::Open<ProfileStats>(); }

void ProfileStats::OpenProfileScreen() {
  if (PlayFabManager::HasLoggedInWithFacebook()) engine::Open<ProfileStats>();
}

static void Show(const Ref<Label>& label, int value) {
  if (label) label->text = std::to_string(value);
}
// A skunk counts as two games won, a double skunk as three.
static void Fill(const GameModeStats& labels, GameMode mode) {
  int played = 0, won = 0, skunked = 0, best = 0;
  for (int i = int(LeagueType::Coal); i <= int(LeagueType::AdamantineIII); ++i) {
    const auto count = [&](StatisticType type) { return StatisticsManager::GetStatistic(mode, LeagueType(i), type); };
    played += count(StatisticType::GameCount);
    skunked += count(StatisticType::VictorySkunk);
    won += count(StatisticType::Victory) + 2 * count(StatisticType::VictorySkunk) +
           3 * count(StatisticType::VictoryDoubleSkunk);
    best = std::max(best, StatisticsManager::GetHighScore(
                              StatisticsManager::StatisticKey(mode, LeagueType(i), StatisticType::BestHand)));
  }
  labels.figures->SetActive(played > 0);
  labels.unplayed->SetActive(played == 0);
  Show(labels.gamesPlayed, played);
  Show(labels.gamesWon, won);
  Show(labels.gamesSkunked, skunked);
  Show(labels.mostPointsInHand, best);
}
void ProfileStats::Created() {
  PresentableCanvas::Created();
  close->clicked = [this] { CloseProfileScreen(); };
  Show(level, LevelManager::level());
  Show(medalsEarned, StatisticsManager::PlayerMedals());
  Fill(*classicStats, GameMode::Classic);
  Fill(*mugginsStats, GameMode::Muggins);
  Fill(*shotgunStats, GameMode::Shotgun);
  if (FacebookManager::IsSignedIn() && profileImage) profileImage->photo = FacebookManager::ProfileSprite();
}

static constexpr AccountSetting kHinted{LocalUserSettings::hasHintedProfileStats.key};

// Points once at the way to the statistics.
class ProfileHint : public Component {
 public:
  Ref<Object> hintObject;
  bool hintCloseOnlyPostOpen = false;  // seen only once it was closed
  FIELDS(Component, hintObject, hintCloseOnlyPostOpen)

 private:
  void Created() override {
    hintObject->SetActive(false);
    if (auto* tap = hintObject->Get<Tap>()) tap->clicked = [this] { ActivateHint(false); };
  }
  void Enabled() override {
    NotificationManager::AddObserver(this, Notifications::CheckHint, &ProfileHint::CheckHint);
    NotificationManager::AddObserver(this, PopupManager::BeginShowPopups, [this] {
      if (hintObject->ActiveSelf()) ActivateHint(false);  // he has read it, or has something else in mind
    });
  }
  void Disabled() override { NotificationManager::RemoveObserver(this); }
  void ActivateHint(bool value) {
    hintObject->SetActive(value);
    if (!value && hintCloseOnlyPostOpen) kHinted.Set(true);
  }
  static bool IsDue() {
    constexpr int kFirstLevel = 3;
    return PlayFabManager::HasLoggedInWithFacebook() && LevelManager::level() >= kFirstLevel && !kHinted.Get();
  }
  void CheckHint() {
    if (!IsDue()) return;
    PopupManager::ShowHint([self = Ref(this)] { return self && IsDue() ? self->Show() : nullptr; });
  }
  Object* Show() {
    ActivateHint(true);
    if (!hintCloseOnlyPostOpen) kHinted.Set(true);
    return hintObject.Get();
  }
};
REGISTER(ProfileHint)
}
