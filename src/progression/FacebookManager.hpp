#pragma once
#include "app/Service.hpp"
#include "base/archive.hpp"
#include "base/event.hpp"

namespace cribbage {
ENUMERATION(FacebookManagerState, Started, Initializing, Initialized, SigningIn, LoadingUserData, Ready)

// FIXME: nobody signs in with the social network yet; it only takes events.
class FacebookManager : public ReadyService {
 public:
  struct UserProfile {
    std::string id, first_name, email;
  };
  static inline Event<const UserProfile&> OnLoginCompleted;
  static FacebookManagerState State() { return FacebookManagerState::Initialized; }
  static bool IsSignedIn() { return false; }
  static UserProfile CurrentUser() { return {}; }
  // Held back until the network's service is initialised.
  static void LogAppEvent(const std::string& eventName, std::optional<float> valueToSum, const Json& parameters);
};
}
