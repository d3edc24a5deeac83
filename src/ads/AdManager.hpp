#pragma once
#include <string>

#include "app/Service.hpp"

namespace cribbage {
struct AdNetworkConfiguration {};

// FIXME: no ads yet.
class AdManager : public ReadyService {
 public:
  AdManager(std::string, const AdNetworkConfiguration&) {}
  static void PrepareInterstitial(bool) {}
};
struct BannerInvoker {
  static void HideBanner() {}
  static void TryShowBanner() {}
};
}
