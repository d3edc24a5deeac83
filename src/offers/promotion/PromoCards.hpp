#pragma once
#include "offers/promotion/PromotionalTypeData.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
// What a notice says. Most say it in their views alone.
class BasePromoCardView : public Component {
 public:
  std::string buttonText = "Look";
  FIELDS(Component, buttonText)
  virtual void InitPromoData(const Ptr<PromotionalTypeData>&) {}
  virtual void InitButton(Button& button) { button.SetText(buttonText); }
  virtual void OnPromoButtonClick(const Ptr<PromotionalTypeData>& item);
};

// One notice on the board, and the button that answers it.
class PromotionalCard : public Component {
 public:
  Ref<Button> promoButton;
  Ref<Object> promoContent;
  FIELDS(Component, promoButton, promoContent)
  void CreatePromotionalCard(const Ptr<PromotionalTypeData>& item);
  void Sample() override;
};

// An offer brings its own card, with its price on the button.
class IAPSalePromoCard : public BasePromoCardView {
 public:
  void InitPromoData(const Ptr<PromotionalTypeData>& item) override;
  void InitButton(Button& button) override { button.Owner().SetActive(false); }
  void Sample() override;
};

struct PromoCardViewData {
  std::string Name, Sprite;
};
std::string Read(const std::string& text, PromoCardViewData& pair);  // "cross.dominoes cross-box"
class CrossPromoCardView : public BasePromoCardView {
 public:
  Ref<Picture> crossPromoImage;
  Ref<Label> gameTitle;
  std::vector<PromoCardViewData> crossPromoImages;
  FIELDS(BasePromoCardView, crossPromoImage, gameTitle, crossPromoImages)
  void InitPromoData(const Ptr<PromotionalTypeData>& item) override;
  void OnPromoButtonClick(const Ptr<PromotionalTypeData>& item) override;

 protected:
  void Created() override;
  void Destroyed() override;
};

// A day that brings more: its picture says what.
class EventPerkPromoCardView : public BasePromoCardView {
 public:
  Ref<Picture> icon;
  Ref<Label> eventTitle, eventDescription;
  Ref<CountdownTimer> countdownTimer;
  FIELDS(BasePromoCardView, icon, eventTitle, eventDescription, countdownTimer)
  void InitPromoData(const Ptr<PromotionalTypeData>& item) override;
  void OnPromoButtonClick(const Ptr<PromotionalTypeData>& item) override;
};

class TournamentPromoCardView : public BasePromoCardView {
 public:
  Ref<Picture> iconImage;
  Ref<CountdownTimer> tournamentTimer;
  FIELDS(BasePromoCardView, iconImage, tournamentTimer)
  void InitPromoData(const Ptr<PromotionalTypeData>& item) override;
};
}
