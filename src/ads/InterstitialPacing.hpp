#pragma once
#include "ads/AdManagerImpl.hpp"
#include "base/date.hpp"

namespace cribbage {
// When an ad between two rounds may come. A session of ads lasts until the player was away for long enough; what was
// left of the pause between two ads when he went is still left when he comes back.
class InterstitialPacing {
 public:
  AdSettings settings;
  void InitializeAdSettings();     // from the remote variables, once the network has answered
  void UpdateParametresByLevel();  // and at each new level
  void CheckNewSession();          // at start and return
  void SaveExitAdData() const;     // he goes
  void Displayed();                // the next pause begins
  void Begin();                    // the same, for one that is only asked for
  bool IsPauseOver() const { return GetTimeBeforeLastInterShow() >= adInterstitialTimer; }
  bool MayShow();  // counts the requests where these decide
  float GetTimeBeforeLastInterShow() const;

  float adInterstitialTimer = 0;  // seconds that have to pass after the last one
  bool isNewSession = true;

 private:
  InterstitialPlacements GetActiveInterstitialPlacements() const;
  void SetAdInterstitialTime(bool isNew);
  bool firstInterstitialShown = false;
  int adViewSwitchCount = 0;
  Utc lastDisplayTime{};
};
}
