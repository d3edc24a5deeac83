#pragma once
#include <functional>
#include <string>

namespace cribbage {
// Sign in with Apple, as all screens offer it.
struct AppleLogin {
  static bool IsOffered();  // on iPhones that know it
  // Under the busy overlay; a failure is told to the player before the handler hears of it.
  static void LogIn(std::function<void(const std::string& error)> handler);
};
}
