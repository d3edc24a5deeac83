#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: no player profile yet.
class PlayerProfileManager : public ReadyService {
 public:
  struct Hud {
    bool ToastMessagesEnabled = true, BreadcrumbsEnabled = true;
  };
  static Hud HudConfig() { return {}; }
};
}
