#pragma once
#include <functional>
#include <string>

#include "base/event.hpp"

namespace services {
// A wall of offers that another company runs, pays for, and tells the back end about.
class OfferWall {
 public:
  virtual ~OfferWall() = default;
  virtual void Start(const std::string& application, const std::string& user, const std::string& token) = 0;
  virtual void Request() = 0;  // answered by one of the next two, or never
  Event<> available;
  Event<const std::string&> failed;       // with what went wrong; empty: there is none
  Event<const std::string&> nativeError;  // at any time
  virtual void Show() = 0;                // the one that is available
  Event<const std::string&> finished;     // with its status
  virtual void SetGdprConsent(bool given) = 0;
};
OfferWall& TheOfferWall();
}
