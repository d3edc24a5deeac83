#pragma once
#include <functional>
#include <string>

#include "base/enums.hpp"
#include "base/event.hpp"

// The network that brings ads, and pays for each that is seen.
namespace services {
ENUMERATION(AdFormat, INTER, REWARDED, BANNER)
ENUMERATION(ConsentDialogState, Unknown, Applies, DoesNotApply)
ENUMERATION(AdStep, Loaded, LoadFailed, Displayed, DisplayFailed, Clicked, Rewarded, Hidden)

struct AdInfo {
  std::string adUnitId, adFormat, networkName;
  double revenue = 0;  // in dollars
};
struct AdReport {
  AdStep step{};
  AdFormat format{};
  AdInfo ad{};
  std::string code{}, message{};  // what went wrong
  std::string label{};            // the network's own idea of the reward
  int amount = 0;
};

class AdNetwork {
 public:
  virtual ~AdNetwork() = default;
  // Answered in a later frame, or never; so is a load.
  virtual void Start(const std::string& key, const std::string& user) = 0;
  Event<ConsentDialogState> initialized;
  Event<const AdReport&> reported;
  std::function<void(const AdInfo&)> revenuePaid;  // on any thread, and before the ad is reported as displayed

  virtual void Load(AdFormat format, const std::string& unit) = 0;
  virtual bool IsReady(AdFormat format, const std::string& unit) = 0;
  // It begins in the next frame or fails: later would be in the middle of play.
  // `place`: where the player was, for the books.
  virtual void Show(AdFormat format, const std::string& unit, const std::string& place) = 0;

  virtual void CreateBanner(const std::string& unit, bool atTop) = 0;
  virtual void ShowBanner(const std::string& unit) = 0;
  virtual void HideBanner(const std::string& unit) = 0;

  virtual void SetLocalExtraParameter(AdFormat format, const std::string& unit, const std::string& name,
                                      const std::string& value) = 0;  // for the next load
  virtual void SetHasUserConsent(bool given) = 0;
  virtual void SetVerboseLogging(bool) {}
  virtual void ShowMediationDebugger() {}  // the network's own tool for testers

  static inline AdNetwork* own = nullptr;  // a test's, in place of the local one
};
AdNetwork& TheAdNetwork();
}
