#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: no wheel to spin yet.
class DailyWheelController : public ReadyService {
 public:
  static bool CanShowDailySpin() { return false; }
  static bool IsDebug() { return false; }  // days pass in minutes
  static void SetIsDebug(bool) {}
};
}
