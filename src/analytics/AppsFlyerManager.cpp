/*
 * Starts the AppsFlyer service over several frames, sends it events and purchases, and derives
 * further events from those already sent. TrackEvent works only once Start has set `started`. Each
 * tracked event is sent, remembered in the preferences and followed by MonitorEvents, which sends
 * a configured event once its conditions hold. Until the configuration is loaded MonitorEvents
 * does nothing, so Start calls it at its end to catch up.
 */
#include "analytics/AppsFlyerManager.hpp"

#include <fmt/ranges.h>

#include "analytics/AnalyticsConfiguration.hpp"
#include "analytics/AppsFlyerUserInviteManager.hpp"
#include "analytics/FirebaseManager.hpp"
#include "app/AppController.hpp"
#include "app/AppSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PurchaseNotices.hpp"
#include "app/assets/GameAssetData.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/sdk/UserProperties.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "engine/preferences.hpp"
#include "engine/template.hpp"
#include "services/analytics/apps_flyer.hpp"

namespace cribbage {
REGISTER(AppsFlyerManager)
static constexpr auto AF_EVENTS_KEY = "appflyer.sent_events";
using services::TheAppsFlyer;

std::shared_ptr<const AnalyticsConfiguration> AnalyticsConfiguration::Get() {
  const Json read = GameAssetDataHolder::ReadConfiguration("analyticsModelConfig");
  auto configuration = std::make_shared<AnalyticsConfiguration>();
  // Problems are logged and don't stop the loading; the definitions that were filled in are still
  // used.
  for (auto& problem : FromJson(read, *configuration)) LogError("analyticsModelConfig: {}", problem);
  std::erase_if(configuration->definitions, [](auto& definition) {
    // A definition without platforms stays; one that lists platforms stays only if "Android" is
    // among them.
    const bool elsewhere = definition.platforms && !definition.platforms->contains(Platform);
    if (elsewhere) LogInfo("[AnalyticsConfiguration] Removed AppsFlyer {}", definition.eventName);
    return elsewhere;
  });
  return configuration;
}

std::string AppsFlyerManager::GetIdentifier() {
  std::string identifier;
  Guarded("AppsFlyer's identifier", [&] { identifier = TheAppsFlyer().GetIdentifier(); });
  return identifier;
}
int AppsFlyerManager::DaysSinceFirstSession() {
  // Counts full spans of 24 hours, not calendar days: 23 hours after the first session gives 0, 25
  // hours give 1.
  const auto since = engine::TheClock().UtcNow() - PlayFabManager::FirstSessionDateTime();
  return int(std::chrono::floor<std::chrono::days>(since).count());
}

void AppsFlyerManager::FirstFrame() {
  Owner().Add<AppsFlyerUserInviteManager>();
  StartRoutine(Start());
}
engine::Routine AppsFlyerManager::Start() {
  auto& service = TheAppsFlyer();
  // The keys and the user id are handed over before the service starts.
  service.Initialize(AppSettings::Text("appsFlyerKey"), AppSettings::Text("appleAppId"));
  service.SetCustomerUserId(UserProperties::InstallationId());
  service.Start();
  started = true;
  if (AppController::IsDebug()) service.SetIsDebug(true);
  service.RequestConversionData();
  On(this, ProductPurchased, [this](const StorePurchase& purchase) { OnProductPurchased(purchase); });
  co_await engine::NextFrame();
  // Called for its side effect: it loads the remembered names now, in a frame of its own, and not
  // at the first event.
  SentEvents();
  co_await engine::NextFrame();
  monitorConfiguration = AnalyticsConfiguration::Get();
  co_await engine::NextFrame();
  MonitorEvents();
}

void AppsFlyerManager::TrackEvent(const std::string& eventName, const Json& parameters) {
  auto& manager = Instance();
  if (!manager.started) throw std::runtime_error("AppsFlyer has not been started");
  manager.TrackRichEvent(eventName, parameters);
}
void AppsFlyerManager::TrackRichEvent(const std::string& eventName, const Json& parameters) {
  // Sent before it is remembered, so an event whose sending throws isn't taken for sent.
  TheAppsFlyer().SendEvent(eventName, parameters);
  Remember(eventName);
  MonitorEvents();
}

std::set<std::string>& AppsFlyerManager::SentEvents() {
  if (sentEvents) return *sentEvents;
  sentEvents.emplace();
  std::istringstream kept(engine::Preferences::Text(AF_EVENTS_KEY));
  // The names are kept in one text, separated by commas, so an event name must not contain a comma
  // itself.
  for (std::string name; std::getline(kept, name, ',');) sentEvents->insert(name);
  return *sentEvents;
}
void AppsFlyerManager::Remember(const std::string& eventName) {
  // The preferences are written only when the name is new.
  if (SentEvents().insert(eventName).second)
    engine::Preferences::Set(AF_EVENTS_KEY, fmt::format("{}", fmt::join(SentEvents(), ",")));
}

void AppsFlyerManager::MonitorEvents() {
  if (!monitorConfiguration) return;
  // This condition is compared with the current day and isn't remembered: "Active on day 3" holds
  // only if a check runs on day 3.
  const auto today = fmt::format("Active on day {}", DaysSinceFirstSession());
  const auto holds = [&](const std::string& condition) {
    return condition == today || SentEvents().contains(condition);
  };
  // Events sent in this loop count at once for the definitions after them; a definition further up
  // has to wait for the next call.
  for (auto& [eventName, platforms, conditions] : monitorConfiguration->definitions) {
    if (SentEvents().contains(eventName)) continue;
    // One complete list is enough: with [[A, B], [C]] either A and B or C alone will do. No lists
    // at all means the event is never sent, while an empty list inside holds at once.
    if (std::ranges::none_of(conditions, [&](auto& all) { return std::ranges::all_of(all, holds); })) continue;
    Guarded("a monitored event", [&, &name = eventName] {
      // Goes straight to the service, as TrackRichEvent would call MonitorEvents again from inside
      // its own loop. If sending fails, the name isn't remembered and the next check tries again.
      TheAppsFlyer().SendEvent(name, {});
      Remember(name);
      FirebaseManager::Instance().LogEvent(name);
    });
  }
}

// What remains of the price when the platform's store has taken its part.
void AppsFlyerManager::OnProductPurchased(const StorePurchase& purchase) {
  const auto price = purchase.localizedPrice.Text();
  const auto note = fmt::format(
      "AppsFlyerImpl:ProductPurchasedNotification\nproductId={}, purchasePrice={}, currencyCode={}, TransactionId={}",
      purchase.storeId, price, purchase.isoCurrencyCode, purchase.transactionId);
  LogInfo("{}", note);
  AppsFlyerLogCommand::Instance().AddLog(note);
  // Used as a factor as it stands, without dividing by 100: 0.7 turns a price of 10 into a revenue
  // of 7.
  const Money share(VariableManager::Float(ABTestPredefinedVariable::AppStoreNetRevenuePercent));
  const auto revenue = (purchase.localizedPrice * share).Text();
  // Subscriptions are told apart by this part of the store id. Both events bypass TrackRichEvent,
  // so sending them here neither remembers them nor starts a check of the conditions.
  if (purchase.storeId.find("kv.subscription") != std::string::npos)
    TheAppsFlyer().SendEvent("af_subscribe", {{"af_revenue", revenue},
                                              {"af_currency", purchase.isoCurrencyCode},
                                              {"af_content_id", purchase.storeSpecificId},
                                              {"renewal", "false"}});
  else
    TheAppsFlyer().SendEvent("af_purchase", {{"af_currency", purchase.isoCurrencyCode},
                                             {"af_content_id", purchase.storeSpecificId},
                                             {"af_revenue", revenue},
                                             {"af_param_1", price},
                                             {"af_quantity", "1"}});
}
}
