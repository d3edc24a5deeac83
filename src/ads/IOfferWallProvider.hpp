#pragma once
#include <memory>
#include <string>

#include "base/event.hpp"
#include "engine/task.hpp"

namespace cribbage {
// Whoever runs the offer wall.
class IOfferWallProvider {
 public:
  virtual ~IOfferWallProvider() = default;
  virtual bool IsAvailable() const = 0;
  virtual std::string Identifier() const = 0;
  Event<const std::string&, bool> Error;  // what went wrong, and whether another try may help
  virtual engine::Task<> Initialize(std::string userId) = 0;
  virtual void SetGdprConsent(bool isGdprConsentGiven) = 0;
  virtual engine::Task<> PresentOfferWall() = 0;  // until it has closed; fails when it doesn't come
};
std::unique_ptr<IOfferWallProvider> MakeOfferWallProvider(
    const std::string& identifier);  // "fyber"; else there is none
}
