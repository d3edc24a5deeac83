#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// Decides when the banner shows at the table, and makes room for it.
class BannerInvoker : public Component {
 public:
  // At the table that is open; elsewhere nothing happens.
  static void TryShowBanner();
  static void HideBanner();
};
}
