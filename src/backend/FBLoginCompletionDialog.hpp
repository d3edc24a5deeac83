#pragma once
#include <functional>
#include <string>

namespace cribbage {
// FIXME: shows no reward for the first login yet.
struct FBLoginCompletionDialog {
  static void Show(const std::function<void(std::string)>& dismissed) {
    if (dismissed) dismissed({});
  }
};
}
