#pragma once
#include <functional>
#include <string>

#include "app/Singletons.hpp"
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(EnumAuthorizationResultState, success, cancel, error)
struct AuthorizationResultData {
  EnumAuthorizationResultState state = EnumAuthorizationResultState::success;
  std::string error;
};

// Logs the player in and links accounts.
// FIXME: declines every login until the back end is built.
class AuthorizationManager : public SingleToneClass<AuthorizationManager> {
 public:
  struct Data {
    bool LoginedToApple = false;
  } authorizationData;
  void StartLoginProcess(const std::function<void()>&, const std::function<void(std::string)>& failed) {
    failed("The back end is not there yet");
  }
  void LoginToFacebook(const std::function<void(AuthorizationResultData)>& answer) {
    answer({EnumAuthorizationResultState::error, "The back end is not there yet"});
  }
};
}
