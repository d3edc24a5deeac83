#pragma once

namespace cribbage {
// FIXME: collects nothing until the debug console is built.
struct DebugListener {
  static void Start() {}
};
}
