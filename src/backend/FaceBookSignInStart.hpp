#pragma once
#include <functional>

namespace cribbage {
// Finds a login with the social network that was made on this device before, and goes on with it. Whatever becomes of
// it, the game goes on: without the network, if need be.
struct FaceBookSignInStart {
  static void CheckOnOldFbLogin(std::function<void()> callBack);
};
}
