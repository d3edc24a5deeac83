/*
 * Supplies fixed display settings, with toast messages and breadcrumbs switched on.
 */
#pragma once
#include "app/Service.hpp"
#include "app/records/PlayerProfileConfig.hpp"

namespace cribbage {
// FIXME: no player profile yet.
class PlayerProfileManager : public ReadyService {
 public:
  struct Hud {
    bool ToastMessagesEnabled = true, BreadcrumbsEnabled = true;
    cribbage::InGameChallengeScreenVariant InGameChallengeScreenVariant{};
  };
  // Builds new defaults each time, so changing a result affects nobody else.
  static Hud HudConfig() { return {}; }
};
}
