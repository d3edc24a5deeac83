#include "app/SystemInfoManager.hpp"

#include "app/AppSettings.hpp"
#include "app/BundleVersionUtils.hpp"
#include "app/StartArguments.hpp"
#include "services/social/share.hpp"

namespace cribbage {
START_ARGUMENT(platform, "--platform IPhonePlayer", "answers as that platform, with its own store and logins") {
  Json device = AppSettings::Get("device");
  device["platform"] = Name(Parse<RuntimePlatform>(value));
  if (value == "IPhonePlayer") device["store"] = "Apple";
  AppSettings::Set("device", std::move(device));
}

Event<>& SystemInfoManager::OnReachabilityChanged() {
  static auto& event = *new Event<>;
  static const auto* follow =
      new Subscription(services::TheDevice().reachabilityUpdated.Subscribe([](Reachability now) {
        LogInfo("updating reachability: {}", Name(now));
        event.Raise();
      }));
  return (void)follow, event;
}
Event<std::string>& SystemInfoManager::OnCopiedToClipboard() {
  static auto& event = *new Event<std::string>;
  return event;
}

std::string SystemInfoManager::PlatformIdentifer() {
  if (!IsBuildAndroid()) return "Editor";
  return IsGooglePlay() ? "goog" : "amzn";
}
std::string SystemInfoManager::Platform() {
  switch (Facts().platform) {
    case RuntimePlatform::Android: return IsAmazonStore() ? "amazon" : "google";
    case RuntimePlatform::IPhonePlayer: return "ios";
    case RuntimePlatform::WebGLPlayer: return "facebook";
    case RuntimePlatform::Editor: return "editor";
  }
  return "unknown";
}
bool SystemInfoManager::IsRuntimePlatform(std::initializer_list<RuntimePlatform> any) {
  return std::find(any.begin(), any.end(), Facts().platform) != any.end();
}

bool SystemInfoManager::IsReachable() {
  const auto now = CurrentReachability();
  return IsRuntimeEditor() || now == Reachability::ReachableViaWiFi || now == Reachability::ReachableViaWWAN;
}

std::string SystemInfoManager::ClipboardContents() {
  return IsBuildAndroid() ? std::string() : services::TheDevice().clipboard;
}
void SystemInfoManager::SetClipboardContents(const std::string& text) {
  services::CopyText(text);
  OnCopiedToClipboard().Raise(text);
}

bool SystemInfoManager::CheckMinimumBundleVersion(const std::optional<std::string>& minimum) {
  return IsRuntimeEditor() || (minimum && BundleVersionUtils::DoesVersionMeetMinimum(BundleVersion(), *minimum));
}
bool SystemInfoManager::CheckMinimumBundleVersiovnV2(const std::optional<std::string>& minimum) {
  return !minimum || minimum->empty() || CheckMinimumBundleVersion(minimum);
}

std::string SystemInfoManager::GetDiagnosticInfo() {
  const auto& facts = Facts();
  return Json{{"bundleVersion", facts.bundleVersion},
              {"bundleIdentifier", facts.bundleIdentifier},
              {"deviceModel", facts.model},
              {"engine:deviceType", IsRuntimeEditor() ? "Desktop" : "Handheld"},
              {"deviceType", Name(facts.type)},
              {"operatingSystem", facts.operatingSystem},
              {"runtimePlatform", Name(facts.platform)},
              {"platform", Platform()}}
      .dump();
}

WaitForReachabilityChange::WaitForReachabilityChange()
    : subscription(SystemInfoManager::OnReachabilityChanged().Subscribe([this] { changed = true; })) {}
}
