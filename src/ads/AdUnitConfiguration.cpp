#include "ads/AdUnitConfiguration.hpp"

#include "ads/AdManager.hpp"
#include "app/AppController.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/assets/GameAssetData.hpp"

namespace cribbage {
void AdLocation::Fields(Archive& a) { a("id", id), a("adUnitId", adUnitId), a("amazonAdUnitId", amazonAdUnitId); }
void Ads::AdConfiguration::Fields(Archive& a) {
  a("amazonAppId", amazonAppId), a("bannerAds", bannerAds), a("interstitialAds", interstitialAds),
      a("rewardedVideoAds", rewardedVideoAds);
}
void AdNetworkConfiguration::Fields(Archive& a) {
  a("editor", editor), a("android", android), a("iOS", iOS), a("amazon", amazon);
}

AdNetworkConfiguration AdNetworkConfiguration::OfThisBuild() {
  AdNetworkConfiguration config;
  for (auto& problem : FromJson(GameAssetDataHolder::ReadConfiguration("ads")["units"], config))
    LogError("ads.json: {}", problem);
  return config;
}

// The store tells more than the platform: its own ads pay better there.
static const Ads::AdConfiguration* OfThisDevice(const AdNetworkConfiguration& config) {
  const auto use = [](const char* name, const Ads::AdConfiguration& chosen) {
    if (*name) AdManager::Log("Adding {} config", name);
    return &chosen;
  };
  if (SystemInfoManager::IsAmazonStore()) return use("amazon", config.amazon);
  if (SystemInfoManager::IsGooglePlay()) return use("google play", config.android);
  if (SystemInfoManager::IsBuildIOS()) return use("ios", config.iOS);
  return SystemInfoManager::IsRuntimeEditor() ? use("", config.editor) : nullptr;
}

AdUnitConfiguration::AdUnitConfiguration(const AdNetworkConfiguration& config) {
  const auto* chosen = OfThisDevice(config);
  AdManager::Log("AdUnitConfiguration: Config: {}", chosen ? ToText(*chosen) : "null");
  if (!chosen) return;
  ads = *chosen;
  Add("interstitial", ads.interstitialAds, interstitialIdentifiers);
  Add("RVA", ads.rewardedVideoAds, rewardedIdentifiers);
  Add("banner", ads.bannerAds, bannerIdentifiers);
  AdManager::Log("AdUnitConfiguration: {}", Json(identifiers).dump());
}

void AdUnitConfiguration::Add(const char* kind, const std::vector<AdLocation>& locations,
                              std::vector<std::string>& units) {
  const bool isTest = AppController::IsDebug() || SystemInfoManager::IsRuntimeEditor();
  for (auto& location : locations) {
    if (location.id.starts_with("TEST_") && !isTest) continue;
    AdManager::Log("Adding {}: {}:{}", kind, location.id, location.adUnitId);
    const auto known =
        std::find_if(identifiers.begin(), identifiers.end(), [&](auto& entry) { return entry.first == location.id; });
    if (known == identifiers.end())
      identifiers.emplace_back(location.id, location.adUnitId);
    else
      known->second = location.adUnitId;
    units.push_back(location.adUnitId);
  }
}
std::string AdUnitConfiguration::GetIdentifiersKey(const std::string& unit) const {
  const auto found =
      std::find_if(identifiers.begin(), identifiers.end(), [&](auto& entry) { return entry.second == unit; });
  return found == identifiers.end() ? "" : found->first;
}
}
