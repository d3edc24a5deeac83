#pragma once
#include <memory>
#include <string>

#include "app/Service.hpp"
#include "base/event.hpp"

namespace cribbage {
class IOfferWallProvider;

// A wall of small jobs that another company offers and pays for.
class OfferWallsManager : public IInitializableService {
 public:
  OfferWallsManager();
  ~OfferWallsManager() override;
  engine::Task<> Initialize() override;
  static bool IsAvailable();
  static std::string DebugProviderIdentifier();  // empty before one was chosen
  static engine::Task<> PresentOfferWall();      // ends when it has closed, or can't open; it never fails

 private:
  engine::Routine DeferredInitialize();
  engine::Task<> StartProvider();
  void PassConsent();
  void TellWhoPlays();
  std::unique_ptr<IOfferWallProvider> _provider;
  bool _initialized = false;
  std::string startedFor;
  Subscription errors, consentGiven;
};
}
