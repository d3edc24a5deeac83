#include "analytics/DeltaDNAManager.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "analytics/DynamicStatisticsTrackingManager.hpp"
#include "app/AppController.hpp"
#include "app/AppSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/SessionManager.hpp"
#include "app/records/CatalogItem.hpp"
#include "cloud/sdk/UserProperties.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/LevelManager.hpp"
#include "progression/StatisticsManager.hpp"
#include "services/analytics/delta_dna.hpp"

namespace cribbage {
REGISTER(DeltaDNAManager)
using services::TheDeltaDna;
static constexpr double k_backOffDelayMin = 3, k_backOffDelayMax = 600;
static constexpr double kLongestUpload = 30;  // then events go out anyway

void DeltaDNAManager::Start() {
  const bool debug = AppController::IsDebug();
  TheDeltaDna().Start({.environmentKey = AppSettings::Text(debug ? "deltaDnaKeyDev" : "deltaDnaKeyLive"),
                       .collectUrl = AppSettings::Text("deltaDnaCollect"),
                       .engageUrl = AppSettings::Text("deltaDnaEngage"),
                       .logLevel = debug ? LogKind::Info : LogKind::Warning,
                       .debugMode = debug,
                       .multipleActionsForEventTriggers = true,
                       .multipleActionsForImageMessages = true},
                      UserProperties::InstallationId());
  NotificationManager::AddObserver(this, Notifications::ProductPurchased, [this](const Notification& note) {
    if (const auto* purchase = note.Data<StorePurchase>()) OnProductPurchased(*purchase);
  });
  NotificationManager::AddObserver(this, Notifications::PurchaseCompleted, [this](const Notification& note) {
    if (const auto* item = note.Data<CatalogItem>()) OnCoinsPurchaseCompleted(*item);
  });
}

engine::Routine DeltaDNAManager::InitDeltaDNA() {
  if (_disabled) co_return;
  _initializationStarted = engine::TheClock().UtcNow();
  Guarded("the start of DeltaDNA", [this] { Start(); });
  LogInfo("DeltaDNA SDK has been initialized");
  co_await engine::NextFrame();
  Guarded("DeltaDNA's first upload", [] { TheDeltaDna().Upload(); });
  const double latest = engine::TheClock().Real() + kLongestUpload;
  co_await engine::Until([=] { return !TheDeltaDna().IsUploading() || engine::TheClock().Real() >= latest; });
  LogInfo("Default DeltaDNA events have been sent. DeltaDNAManager initialization finished");
  CompleteInitialization();
  if (SessionManager::IsFirstSession()) StartRoutine(CheckIfSegmentationIsReady());
}
void DeltaDNAManager::CompleteInitialization() {
  isInitialized = true;
  for (auto& record : std::exchange(held, {})) Guarded("a DeltaDNA event", record);
}
void DeltaDNAManager::WhenInitialized(std::function<void()> record) {
  if (isInitialized)
    Guarded("a DeltaDNA event", record);
  else
    held.push_back(std::move(record));
}

// The service sorts new players into segments while they play already.
engine::Routine DeltaDNAManager::CheckIfSegmentationIsReady() {
  const double delay = std::min(k_backOffDelayMin * std::exp2(_numberOfRetries), k_backOffDelayMax);
  ++_numberOfRetries;
  co_await engine::RealSeconds(delay);
  TheDeltaDna().RequestEngagement("isInitialized", [self = engine::Ref(this)](const Json& parameters) {
    if (self) self->OnIsInitializedHandler(parameters);
  });
}
void DeltaDNAManager::OnIsInitializedHandler(const Json& parameters) {
  if (parameters.is_object() && parameters.value("initializationFinished", Json()) == true)
    return void(StartRoutine(ReloadConfiguration()));
  LogWarning("DDNA segmentation is not ready yet...");
  StartRoutine(CheckIfSegmentationIsReady());
}
engine::Routine DeltaDNAManager::ReloadConfiguration() {
  LogWarning("DDNA segmentation seems to be ready! Reloading DDNA configuration...");
  TheDeltaDna().RequestSessionConfiguration();
  co_await engine::RealSeconds(.5);
  const std::chrono::duration<float> passed = engine::TheClock().UtcNow() - _initializationStarted;
  AnalyticsManager::Health_DeltaDnaSegmentationIsReady(passed.count());
}

void DeltaDNAManager::RecordEvent(const std::string& eventName, const Json& eventParams) {
  if (!_disabled) WhenInitialized([=] { TheDeltaDna().RecordEvent(eventName, eventParams); });
}

// FIXME: purchases are reported when the catalogue tells what is in them.
void DeltaDNAManager::OnProductPurchased(const StorePurchase&) {}
void DeltaDNAManager::OnCoinsPurchaseCompleted(const CatalogItem&) {}
}
