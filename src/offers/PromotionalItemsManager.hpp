#pragma once

namespace cribbage {
// FIXME: promotes nothing yet.
struct PromotionalItemsManager {
  static int CountPromotionalItems() { return 0; }
  static bool WasActivated() { return false; }
};
}
