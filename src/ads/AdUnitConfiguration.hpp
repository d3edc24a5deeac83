#pragma once
#include <map>
#include <string>
#include <vector>

#include "base/archive.hpp"

namespace cribbage {
// A place for ads as the network knows it; an id that begins with "TEST_" is for test builds.
struct AdLocation {
  std::string id, adUnitId, amazonAdUnitId;
  void Fields(Archive& a);
};

namespace Ads {
// The places of one platform.
struct AdConfiguration {
  std::string amazonAppId;  // empty: no second source of ads
  std::vector<AdLocation> bannerAds, interstitialAds, rewardedVideoAds;
  void Fields(Archive& a);
};
}

struct AdNetworkConfiguration {
  Ads::AdConfiguration editor, android, iOS, amazon;
  void Fields(Archive& a);
  static AdNetworkConfiguration OfThisBuild();  // from assets/config/ads.json
};

// What of it holds for the device that the game runs on.
class AdUnitConfiguration {
 public:
  AdUnitConfiguration() = default;
  explicit AdUnitConfiguration(const AdNetworkConfiguration& config);

  Ads::AdConfiguration ads;
  std::vector<std::pair<std::string, std::string>> identifiers;  // location id, unit
  std::vector<std::string> interstitialIdentifiers, rewardedIdentifiers, bannerIdentifiers;
  std::string GetIdentifiersKey(const std::string& unit) const;  // its location, or nothing

 private:
  void Add(const char* kind, const std::vector<AdLocation>& locations, std::vector<std::string>& units);
};
}
