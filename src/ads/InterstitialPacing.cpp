#include "ads/InterstitialPacing.hpp"

#include "cloud/variables/VariableManager.hpp"
#include "engine/preferences.hpp"
#include "engine/time.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
using engine::Preferences;
using Variable = ABTestPredefinedVariable;
static constexpr auto keyEndAppTime = "adManager:exitTime", keyTimeBeforeLastInt = "adManager:timeBeforeLastInter";

static float SecondsSince(Utc time) { return std::chrono::duration<float>(engine::TheClock().UtcNow() - time).count(); }

void InterstitialPacing::InitializeAdSettings() {
  settings.activeInterstitialPlacements = GetActiveInterstitialPlacements();
  UpdateParametresByLevel();
  CheckNewSession();
}
InterstitialPlacements InterstitialPacing::GetActiveInterstitialPlacements() const {
  const auto bit = [this](Variable variable, InterstitialPlacements place) {
    const bool isOn = InterstitialPlacementExtensions::Contains(settings.activeInterstitialPlacements, place);
    return VariableManager::GetVariable(variable, isOn) ? int(place) : 0;
  };
  return InterstitialPlacements(
      bit(Variable::AdSettingsRoundOverEnabled, InterstitialPlacements::RoundOver) |
      bit(Variable::AdSettingsPrivateRoomPreRollEnabled, InterstitialPlacements::PrivateRoomPreRoll));
}

// "[60, 45, 30]": the first for both levels of the beginning, the last for all that follow.
static float CurrentAdInterstitialParameters(Variable variable, float otherwise) {
  const auto text = VariableManager::GetVariable(variable, "");
  if (text.empty()) return otherwise;
  std::vector<int> seconds;
  if (!FromText(text, seconds).empty() || seconds.empty()) {
    LogError("{} is no list of seconds: {}", Name(variable), text);
    return otherwise;
  }
  const auto index = size_t(std::max<int64_t>(LevelManager::level() - 2, 0));
  return float(seconds[std::min(index, seconds.size() - 1)]);
}
void InterstitialPacing::UpdateParametresByLevel() {
  settings.timeOffline = VariableManager::GetVariable(Variable::AdSettingsTimeOffline, settings.timeOffline);
  settings.firstShowInterstitialTime = CurrentAdInterstitialParameters(Variable::AdSettingsFirstInterstitialCooldown,
                                                                       settings.firstShowInterstitialTime);
  settings.recurringInterstitialTimer = CurrentAdInterstitialParameters(
      Variable::AdSettingsRecurringInterstitialCooldown, settings.recurringInterstitialTimer);
  adInterstitialTimer =
      firstInterstitialShown ? settings.recurringInterstitialTimer : settings.firstShowInterstitialTime;
}

float InterstitialPacing::GetTimeBeforeLastInterShow() const { return SecondsSince(lastDisplayTime); }
void InterstitialPacing::SaveExitAdData() const {
  const float left = std::max(adInterstitialTimer - GetTimeBeforeLastInterShow(), 0.f);
  Preferences::Set(keyEndAppTime, base::ToIso(engine::TheClock().UtcNow()));
  Preferences::Set(keyTimeBeforeLastInt, left > adInterstitialTimer ? 0. : double(left));  // the clock went back
}
void InterstitialPacing::CheckNewSession() {
  lastDisplayTime = engine::TheClock().UtcNow();
  Utc left{};
  const bool wasHere = base::FromIso(Preferences::Text(keyEndAppTime), left);
  SetAdInterstitialTime(!wasHere || SecondsSince(left) >= settings.timeOffline);
}
void InterstitialPacing::SetAdInterstitialTime(bool isNew) {
  isNewSession = isNew;
  adInterstitialTimer = isNew ? settings.firstShowInterstitialTime
                              : float(Preferences::Real(keyTimeBeforeLastInt, settings.recurringInterstitialTimer));
}

bool InterstitialPacing::MayShow() {
  return settings.useSwitchViewCountAdShow ? ++adViewSwitchCount <= settings.switchViewCountForShow : IsPauseOver();
}
void InterstitialPacing::Begin() { lastDisplayTime = engine::TheClock().UtcNow(); }
void InterstitialPacing::Displayed() {
  Begin();
  firstInterstitialShown = true;
  adInterstitialTimer = settings.recurringInterstitialTimer;
}
}
