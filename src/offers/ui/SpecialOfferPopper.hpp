#pragma once
#include "offers/OfferDataExtractor.hpp"
#include "ui/Widgets.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
// An offer, small, for as long as it can be had; a tap opens it.
class SpecialOfferPopper : public Component {
 public:
  ItemInstance item;
  std::string location;  // for the reports
  Ref<CountdownTimer> countdownTimer;
  FIELDS(Component, countdownTimer)

 private:
  void FirstFrame() override;
};

// Its pictures: what the offer names, or the portrait and the frame that it sells.
class PopperDataUIAttacher : public Component {
 public:
  Ref<Picture> baseImage, avatarImage, frameImage;
  FIELDS(Component, baseImage, avatarImage, frameImage)

 private:
  void FirstFrame() override;
  std::unique_ptr<OfferDataExtractor> extractor;
};
}
