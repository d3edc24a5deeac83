#pragma once
#include "engine/time.hpp"
#include "goals/wheel/SpinWheelData.hpp"

namespace cribbage {
// Decides when the wheel is there. Its dates belong to the device, not to the account.
class DailyWheelLifeCycle {
 public:
  DailyWheelLifeCycle(const SpinWheelData& data, int reengageThreshold);
  bool IsSpinSheelActive() const { return IsSpinWaiting() && IsSessionActive(); }
  bool IsSpinWaiting() const { return DailyWheelUnlocked() && SpinWheelAvalible(); }  // though it may rest for an hour
  bool DailyWheelUnlocked() const;
  static bool SpinWheelAvalible();  // not yet spun today
  bool IsSessionActive() const;

  void SetCloseSessionTime();  // closed without a spin
  void SetLastWheelShowDate();
  static int JackpotDay();
  static bool IsDebug();  // days pass in minutes
  static void SetIsDebug(bool on);
  static void RememberFirstSession();

  std::vector<std::string> spinPricing;
  bool isReengage = false, isUnlockLevel = false;
  int jackPotRewardCount = 0, closeHourDelay = 1;
  engine::Utc sessionDateTime{};

 private:
  void SetReengageState(int threshold);
  void AdvanceJackpot() const;
};
}
