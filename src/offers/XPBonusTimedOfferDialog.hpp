#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Double experience for a while, for a video.
class XPBonusTimedOfferDialog : public PresentableCanvas {
 public:
  static constexpr auto BonusPerkId = "perk.offer.xp.double";
  static constexpr double kTimeThreshold = 172800;  // seconds between two of them
  static bool ShouldShowOffer();
  static bool IsValidSession();
  static bool IsValidTimeFrame();
  static bool Show(std::function<void(bool)> handler);
  static void Reset();
  static void SetupForTest();

  Ref<Button> declineAd, showAd;
  FIELDS(PresentableCanvas, declineAd, showAd)

 protected:
  void FirstFrame() override;

 private:
  void Decline();
  void ShowAd();
};
}
