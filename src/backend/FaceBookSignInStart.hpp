#pragma once
#include <functional>
#include <string>

namespace cribbage {
// Finds a login with the social network that was made on this device before.
// FIXME: there are none until accounts can be linked.
struct FaceBookSignInStart {
  static void CheckOnOldFbLogin(const std::function<void()>& callBack, const std::function<void(const std::string&)>&) {
    callBack();
  }
};
}
