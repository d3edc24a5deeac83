#pragma once
#include <string>

#include "app/Service.hpp"

namespace cribbage {
// A wall of small jobs that another company offers and pays for.
class OfferWallsManager : public IInitializableService {
 public:
  engine::Task<> Initialize() override;
  static bool IsAvailable();
  static std::string DebugProviderIdentifier();  // empty before one was chosen
  static engine::Task<> PresentOfferWall();      // ends when it has closed, or can't open; it never fails
};
}
