#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// After a weak deal: a golden hand for a video, for players who never paid. Whoever refuses is left alone for longer
// each time.
class GoldenHandVideoAdDialog : public PresentableCanvas {
 public:
  using Handler = std::function<void(bool watched)>;
  static void Show(int handValue, Handler handler);  // the handler isn't called when no video is there yet
  static bool CanShow(int handValue);
  static bool IsEligible();
  static int CountThreshold();  // the best hand that still gets the offer
  void ShowAd();
  void DeclineAd();

  // Follow the player to other devices.
  static int ConsecutiveRejectionCount();
  static void SetConsecutiveRejectionCount(int count);
  static int NextGameCount();
  static void SetNextGameCount(int games);
  static int LastGameDisplayed();
  static void SetLastGameDisplayed(int games);
  static bool ForceNextDisplay();  // for testers
  static void SetForceNextDisplay(bool force);

  Ref<Button> showAd, declineAd;
  FIELDS(PresentableCanvas, showAd, declineAd)

 protected:
  void FirstFrame() override;
  void Gone() override;

 private:
  Handler answerHandler;
};
}
