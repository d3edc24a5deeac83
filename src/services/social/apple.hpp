#pragma once
#include <string>

#include "engine/task.hpp"

namespace services {
struct AppleLogin {
  std::string error{};
  std::string userId{}, displayName{}, identityToken{};  // the name comes with a user's first login only
};

// Sign in with Apple, as iPhones offer it.
class AppleSignIn {
 public:
  virtual ~AppleSignIn() = default;
  virtual engine::Task<AppleLogin> LogIn() = 0;
};
AppleSignIn& TheAppleSignIn();
}
