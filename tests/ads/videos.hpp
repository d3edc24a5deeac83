#pragma once
#include <optional>

#include "ads/AdManager.hpp"
#include "services/ads/ad_network.hpp"

namespace cribbage {
// A network whose ads are watched, or closed early, when the test says so. With it the game has its ads.
class TestVideos : public services::AdNetwork {
 public:
  explicit TestVideos(const AdNetworkConfiguration& units = AdNetworkConfiguration::OfThisBuild()) {
    own = this;
    (new AdManager("key", units))->Initialize().Forget();
  }
  ~TestVideos() override { own = nullptr; }

  bool ready = true;
  int loads = 0, shown = 0;
  std::optional<bool> watched;  // of itself, as soon as one is shown
  void End(bool toItsEnd) {
    if (toItsEnd) Tell(services::AdStep::Rewarded);
    Tell(services::AdStep::Hidden);
  }
  void Tell(services::AdStep step) {
    reported.Raise({.step = step, .format = format, .ad = {.adUnitId = unit}, .amount = 1});
  }

  void Start(const std::string&, const std::string&) override {}
  void Load(services::AdFormat, const std::string&) override { ++loads; }
  bool IsReady(services::AdFormat, const std::string&) override { return ready; }
  void Show(services::AdFormat itsFormat, const std::string& itsUnit, const std::string&) override {
    format = itsFormat, unit = itsUnit, ++shown;
    if (watched) End(*watched);
  }
  void CreateBanner(const std::string&, bool) override {}
  void ShowBanner(const std::string&) override {}
  void HideBanner(const std::string&) override {}
  void SetLocalExtraParameter(services::AdFormat, const std::string&, const std::string&, const std::string&) override {
  }
  void SetHasUserConsent(bool) override {}

 private:
  services::AdFormat format{};
  std::string unit;
};
}
