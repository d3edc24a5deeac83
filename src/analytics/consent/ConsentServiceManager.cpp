#include "analytics/consent/ConsentServiceManager.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "analytics/consent/ConsentServiceFlow.hpp"
#include "app/Singletons.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "app/notifications/LocalNotificationManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
using engine::Preferences;
static constexpr auto LEGACY_DIALOG_STATE_KEY = "MAX_DIALOG_SHOWN", kEventSent = "ConsentEventSended";
static constexpr int kGiven = 42;

static engine::Routine AskAll(const ConsentServiceFlow::Items& items) {
  constexpr double kBetween = .5;
  for (auto& item : items) {
    ServiceLogCommand::Instance().AddLog(std::string("Show service Item ") + item->Name());
    const auto isDone = std::make_shared<bool>(false);
    item->ShowConsentPrompt([isDone] { *isDone = true; });
    co_await engine::Until([isDone] { return *isDone; });
    co_await engine::Seconds(kBetween);
  }
}
void ConsentServiceManager::ShowConsentFlowByPlace(std::string_view place) {
  static const auto& flow = *new ConsentServiceFlow;
  if (const auto* items = flow.GetConsentFlowByLocation(std::string(place)))
    CoroutineHelper::Instance().StartRoutine(AskAll(*items));
}

bool ConsentServiceManager::HasGdprConsent() { return Preferences::Int(LEGACY_DIALOG_STATE_KEY) == kGiven; }
void ConsentServiceManager::SetHasGdprConsent(bool given) {
  Preferences::Set(LEGACY_DIALOG_STATE_KEY, given ? kGiven : 0);
}

void ConsentServiceManager::PromptConsentFlowEvent() {
  if (!SystemInfoManager::IsBuildIOS() || PlayFabManager::GetFlag(kEventSent)) return;
  const bool push = PlayFabManager::GetFlag("lnm:didRegisterForNotifications") ||
                    LocalNotificationManager::IsRegistered() || !LocalNotificationManager::DeviceToken().empty();
  AnalyticsManager::PromptConsentFlowEvent({{"idfaPromptLocation", ConsentServiceFlow::IDFA_PromptLocation()},
                                            {"pushPromptLocation", ConsentServiceFlow::PushRequestLocation()},
                                            {"preATTPromptID", ConsentServiceFlow::IDFA_PrePrompt_DialogID()},
                                            {"idfaPromptResult", true},
                                            {"pushPromptResult", push},
                                            {"gdprPromptResult", HasGdprConsent()}});
  PlayFabManager::SetFlag(kEventSent, true);
}
}
