#include "services/ads/local_ads.hpp"

#include <map>

#include "base/log.hpp"
#include "engine/files.hpp"
#include "engine/fullrate.hpp"
#include "engine/task.hpp"
#include "engine/world.hpp"
#include "services/ads/ad_network.hpp"
#include "services/ads/ad_sheet.hpp"
#include "services/ads/publisher_ads.hpp"
#include "services/phone_sheet.hpp"

namespace services {
using engine::RealSeconds;
using engine::Routine;
constexpr double kUsual = .4, kSlow = 8;
constexpr auto kName = "Little Theatre";

static bool Answers() { return LocalAds::state != LocalAdState::Silent; }
static double Delay() { return LocalAds::state == LocalAdState::Slow ? kSlow : kUsual; }

namespace {
class LocalAdNetwork final : public AdNetwork, public engine::RoutineOwner {
 public:
  void Start(const std::string&, const std::string& user) override {
    AdBook::Know("player", user);
    StartRoutine(AnswerStart());
  }
  void Load(AdFormat format, const std::string& unit) override {
    if (!units[unit].isLoading) StartRoutine(Bring(format, unit));
  }
  bool IsReady(AdFormat format, const std::string& unit) override {
    const bool answersItself = format == AdFormat::REWARDED && LocalAds::video != VideoAnswer::Ask;
    return answersItself ? LocalAds::video != VideoAnswer::None : units[unit].isReady;
  }
  void Show(AdFormat format, const std::string& unit, const std::string& place) override {
    StartRoutine(Play(format, unit, place));
  }

  void CreateBanner(const std::string&, bool) override {}
  void ShowBanner(const std::string& unit) override {
    auto* banner = engine::TheWorld().FindFirst<LocalAdBanner>(true);
    if (!banner || !Answers() || LocalAds::state == LocalAdState::None) return;
    banner->Owner().SetActive(true);
    StartRoutine(Pay({unit, std::string(Name(AdFormat::BANNER)), kName}));
  }
  void HideBanner(const std::string&) override {
    if (auto* banner = engine::TheWorld().FindFirst<LocalAdBanner>(true)) banner->Owner().SetActive(false);
  }

  void SetLocalExtraParameter(AdFormat, const std::string& unit, const std::string& name,
                              const std::string& value) override {
    AdBook::Know(unit + " " + name, value);
  }
  void SetHasUserConsent(bool given) override { AdBook::Know("consent", given ? "given" : "refused"); }
  void ShowMediationDebugger() override {
    constexpr size_t kShown = 8;
    const auto records = AdBook::All();
    std::string text;
    for (size_t i = records.size() - std::min(records.size(), kShown); i < records.size(); ++i)
      text += fmt::format("{} {} {}\n", records[i].time.substr(11, 8), records[i].format, records[i].what);
    AskPhone({.title = kName, .text = text.empty() ? "Nothing was loaded yet." : text, .buttons = {"Close"}}).Forget();
  }

 private:
  struct Unit {
    bool isLoading = false, isReady = false;
  };
  void Report(AdStep step, AdFormat format, const std::string& unit, const std::string& code = {}) {
    AdReport report{.step = step, .format = format, .ad = {unit, std::string(Name(format)), kName}, .code = code};
    if (!code.empty()) report.message = "The theatre is closed";
    if (step == AdStep::Rewarded) report.label = "Reward", report.amount = 1;
    reported.Raise(report);
  }
  static void Note(AdFormat format, const std::string& unit, const char* what, const std::string& place = {}) {
    AdBook::Write({.unit = unit, .format = std::string(Name(format)), .what = what, .place = place});
  }

  Routine AnswerStart() {
    co_await RealSeconds(Delay());
    if (!Answers()) co_return;
    const bool asks = LocalAds::state == LocalAdState::Consent;
    initialized.Raise(asks ? ConsentDialogState::Applies : ConsentDialogState::DoesNotApply);
  }
  Routine Bring(AdFormat format, std::string unit) {
    units[unit].isLoading = true;
    co_await RealSeconds(Delay());
    units[unit].isLoading = false;
    if (!Answers()) co_return;
    const bool isReady = units[unit].isReady = LocalAds::state != LocalAdState::None;
    Note(format, unit, isReady ? "loaded" : "nothing to load");
    Report(isReady ? AdStep::Loaded : AdStep::LoadFailed, format, unit, isReady ? "" : "NoFill");
  }

  // Whoever keeps averages has to hear of the money before he hears of the ad.
  Routine Pay(AdInfo ad, std::string act = {}) {
    static const Json prices = ParseJson(engine::ReadFile(engine::AssetPath("config/ads.json")).value_or(""))
                                   .value_or(Json::object())
                                   .value("impressions", Json::object());
    ad.revenue = prices.value(ad.adFormat, 0.);
    AdBook::Write({.unit = ad.adUnitId, .format = ad.adFormat, .what = "displayed", .act = act, .revenue = ad.revenue});
    co_await engine::Background([tell = revenuePaid, ad] {
      if (tell) tell(ad);
    });
  }
  Routine Play(AdFormat format, std::string unit, std::string place) {
    const engine::FullRate keepsMoving;
    const bool pays = format == AdFormat::REWARDED;
    co_await engine::NextFrame();
    const bool isReady = IsReady(format, unit);
    units[unit].isReady = false;
    if (!isReady || LocalAds::state == LocalAdState::Broken) {
      Note(format, unit, "failed to show");
      Report(AdStep::DisplayFailed, format, unit, "DisplayFailed");
      co_return;
    }
    const bool isSeen = !pays || LocalAds::video == VideoAnswer::Ask;
    auto* sheet = isSeen ? &LocalAdSheet::Open(pays) : nullptr;
    const auto closed = sheet ? sheet->Result() : engine::Finished(std::string(Answer()));
    co_await Pay({unit, std::string(Name(format)), kName}, sheet ? sheet->ActName() : "");
    Report(AdStep::Displayed, format, unit);
    bool watched = false;
    try {
      watched = co_await closed == LocalAdSheet::kWatched;
    } catch (const engine::Cancelled&) {  // it was torn down with the world
    }
    // In one frame, so that nothing that the game shows for it stands below the ad.
    Note(format, unit, watched ? "watched" : "closed", place);
    if (watched) Report(AdStep::Rewarded, format, unit);
    Report(AdStep::Hidden, format, unit);
  }
  static const char* Answer() {
    return LocalAds::video == VideoAnswer::Watched ? LocalAdSheet::kWatched : LocalAdSheet::kClosed;
  }
  std::map<std::string, Unit> units;
};

class LocalPublisherAds final : public PublisherAds, public engine::RoutineOwner {
 public:
  void Start(const std::string&, const std::string&) override {}
  void EnableTesting() override {}
  void Load(const Request& request, std::function<void(const Answer&)> answered) override {
    StartRoutine(Bid(request, std::move(answered)));
  }

 private:
  static Routine Bid(Request request, std::function<void(const Answer&)> answered) {
    co_await RealSeconds(Delay());
    if (!Answers()) co_return;
    const bool isFilled = LocalAds::state != LocalAdState::None;
    answered({isFilled, request.slot + (isFilled ? ":bid" : ":none"), isFilled ? "" : "NoFill",
              isFilled ? "" : "Nobody wants to pay"});
  }
};
}

AdNetwork& TheAdNetwork() {
  static auto& network = *new LocalAdNetwork;
  return AdNetwork::own ? *AdNetwork::own : network;
}
PublisherAds& ThePublisherAds() {
  static auto& ads = *new LocalPublisherAds;
  return ads;
}
}
