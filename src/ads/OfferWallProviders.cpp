#include "ads/IOfferWallProvider.hpp"
#include "app/AppSettings.hpp"
#include "app/Singletons.hpp"
#include "services/ads/offer_wall.hpp"

namespace cribbage {
namespace {
class NullOfferWallProvider final : public IOfferWallProvider {
  bool IsAvailable() const override { return false; }
  std::string Identifier() const override { return "null"; }
  engine::Task<> Initialize(std::string) override { return engine::Finished(); }
  void SetGdprConsent(bool) override {}
  engine::Task<> PresentOfferWall() override { return engine::Finished(); }
};

// Keeps one wall ready, so that it opens at once.
class FyberOfferWallProvider final : public IOfferWallProvider, public engine::RoutineOwner, public engine::Living {
 public:
  bool IsAvailable() const override { return true; }
  std::string Identifier() const override { return "fyber"; }

  engine::Task<> Initialize(std::string userId) override {
    LogInfo("Initializing Fyber Offer Wall...");
    heard = {wall.available.Subscribe([this] { hasWall = true, _failCount = 0; }),
             wall.failed.Subscribe([this](const std::string& description) { RequestFailed(description); }),
             wall.nativeError.Subscribe([this](const std::string& error) {
               LogError("Fyber native exception: {}", error);
               Error.Raise("[Fyber OfferWall] native exception: " + error, true);
             }),
             wall.finished.Subscribe([this](const std::string& status) {
               LogInfo("[Fyber OfferWall] OnAdFinished. Ad finished with status: {}", status);
               isOpen = false;
               RequestNext();
             })};
    wall.Start(AppSettings::Text("offerWallAppId"), userId, AppSettings::Text("offerWallToken"));
    hasWall = false;  // it was meant for whoever played before
    RequestNext();
    return engine::Finished();
  }
  void SetGdprConsent(bool given) override { wall.SetGdprConsent(given); }
  engine::Task<> PresentOfferWall() override {
    constexpr double kPatience = 15;
    const double latest = engine::TheClock().Real() + kPatience;
    co_await engine::Until([this, latest] { return hasWall || engine::TheClock().Real() >= latest; });
    if (!hasWall) throw std::runtime_error("the offer wall didn't come in time");
    LogInfo("Presenting Fyber Offer Wall");
    hasWall = false, isOpen = true;
    wall.Show();
    co_await engine::Until([this] { return !isOpen; });
  }

 private:
  double BackOffDelay() const {
    constexpr double k_backOffDelayMin = .1, k_backOffDelayMax = 30;
    constexpr int kDoublings = 9;
    return _failCount == 0
               ? 0
               : std::min((1 << std::min(_failCount - 1, kDoublings)) * k_backOffDelayMin, k_backOffDelayMax);
  }
  engine::Routine RequestOfferWall() {
    if (const double delay = BackOffDelay(); delay > 0) co_await engine::Seconds(delay);
    wall.Request();
  }
  void RequestFailed(const std::string& description) {
    const auto error =
        description.empty() ? "[Fyber OfferWall] OnAdNotAvailable" : "[Fyber OfferWall] OnRequestError: " + description;
    LogWarning("{}", error);
    hasWall = false, ++_failCount;
    Error.Raise(error, true);
    RequestNext();
  }
  void RequestNext() {
    requesting.Stop();
    requesting = StartRoutine(RequestOfferWall());
  }
  services::OfferWall& wall = services::TheOfferWall();
  engine::RoutineHandle requesting;
  bool hasWall = false, isOpen = false;
  int _failCount = 0;
  std::vector<Subscription> heard;
};
}
std::unique_ptr<IOfferWallProvider> MakeOfferWallProvider(const std::string& identifier) {
  if (identifier == "fyber") return std::make_unique<FyberOfferWallProvider>();
  return std::make_unique<NullOfferWallProvider>();
}
}
