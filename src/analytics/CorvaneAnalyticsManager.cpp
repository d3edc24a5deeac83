/*
 * Brings up the maker's cloud and turns purchases, attribution and long pauses into its events.
 * Initialize registers its observers first, then starts the cloud and waits for the login, and
 * reports the session last. A failed login is logged and doesn't stop the start.
 */
#include "analytics/CorvaneAnalyticsManager.hpp"

#include "analytics/AppsFlyerManager.hpp"
#include "app/AppController.hpp"
#include "app/EnvironmentManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PurchaseNotices.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/sdk/ZentoCloudSDKManager.hpp"
#include "services/analytics/apps_flyer.hpp"

namespace cribbage {
static void KeepPlayerId() {
  const auto id = PlayFabManager::PlayFabId();
  LogInfo("Setting PlayerID: {}", id);
  // A missing id is set as null, not as an empty text.
  UserProperties::SetCustomProperty("playfabPlayerId", id.empty() ? Json() : Json(id));
}

engine::Task<> CorvaneAnalyticsManager::Initialize() {
  NotificationManager::AddObserver(this, Notifications::PlayfabLogin, &KeepPlayerId);
  attributed =
      services::TheAppsFlyer().conversionDataReceived.Subscribe([this](const Json& data) { Attributed(data); });
  On(this, ProductPurchased, [this](const StorePurchase& purchase) { Purchased(purchase); });
  const auto identifier = AppsFlyerManager::GetIdentifier();
  UserProperties::SetCustomProperty("appsFlyerId", identifier.empty() ? Json() : Json(identifier));

  const bool useDevEnvironment = EnvironmentManager::GetBackendEnvironment() == BackendEnvironment::Dev;
  auto& cloud = ZentoCloudSDKManager::Initialize(useDevEnvironment, AppController::IsDebug());
  NotificationManager::AddObserver(this, Notifications::ApplicationPauseState, [this](const Notification& note) {
    if (const bool* paused = note.Data<bool>()) PauseChanged(*paused);
  });
  try {
    co_await cloud.Login();
  } catch (const std::exception& error) {
    LogError("The maker's cloud: {}", error.what());  // the game starts without it
  }
  // Reached after a failed login too, so a launch is reported either way.
  LogSessionStart(SessionStartType::Launch);
}

void CorvaneAnalyticsManager::Attributed(const Json& conversionData) {
  if (!conversionData.contains("af_status")) return;
  // Only "Non-organic" takes the source from the data, or null if media_source is missing; any
  // other status counts as "Organic".
  const bool campaign = conversionData["af_status"] == "Non-organic";
  LogEvent("InstallAttribution",
           {{"AttributionData", conversionData},
            {"AttributionSource", campaign ? conversionData.value("media_source", Json()) : Json("Organic")}});
}

void CorvaneAnalyticsManager::PauseChanged(bool paused) {
  const double now = engine::TheClock().SinceStart();
  // A resume counts as a new session only after a pause of more than 300: paused at 100, the game
  // reports one when it returns at 450, but not at 400. `hasPaused` keeps out a resume that no
  // pause came before.
  if (!paused && hasPaused && now - timeAtLastUpdate > 300) LogSessionStart(SessionStartType::Resume);
  hasPaused = paused;
  timeAtLastUpdate = now;
}

void CorvaneAnalyticsManager::Purchased(const StorePurchase& purchase) {
  LogEvent("Purchase", {{"Currency", purchase.isoCurrencyCode},
                        {"Value", purchase.localizedPrice.Real()},
                        {"PurchaseEvent", ToJson(purchase)}});
}

void CorvaneAnalyticsManager::LogSessionStart(SessionStartType type) {
  LogEvent("SessionStart", {{"SessionType", Name(type)}});
}
void CorvaneAnalyticsManager::LogEvent(const std::string& eventName, const Json& parameters) {
  AnalyticsService::LogEvent(eventName, parameters);
}

void CorvaneAnalyticsManager::AddVariableDataLog() {
  constexpr int kInOneEntry = 10;
  std::string text;
  int count = 0;
  const auto write = [&] {
    // The exchange empties the text for the next entry. The check skips the last call when nothing
    // is left over.
    if (!text.empty()) ServiceLogCommand::Instance().AddLog("CONFIGURATION \n " + std::exchange(text, {}));
  };
  for (auto& variable : ZentoCloudSDKManager::SharedManager()->ConfigurationService.GetAllVariables()) {
    text += fmt::format("\n {} => {}", variable.Name, variable.Value.dump());
    // 23 variables make entries of 10, 10 and 3; the rest is written after the loop.
    if (++count % kInOneEntry == 0) write();
  }
  write();
}
}
