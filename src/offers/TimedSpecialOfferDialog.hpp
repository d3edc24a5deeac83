#pragma once
#include "app/NotificationName.hpp"
#include "app/records/ItemInstance.hpp"
#include "offers/ui/SpecialOfferBase.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// An offer, full screen. Here is decided, too, which offers are shown when, one after the other.
class TimedSpecialOfferDialog : public PresentableCanvas {
 public:
  using Handler = std::function<void()>;
  using Offers = std::vector<ItemInstance>;
  static constexpr auto AFTER_SHOP_LOCATION = "AfterShopLocation";
  static constexpr NotificationName FirstTimeShown{"Subscription_Offer_First_Time_shown"};  // data: the item id

  // Each answers whether something is shown; the handler hears when it has closed, or at once.
  static bool Show(const std::string& location, const std::optional<ItemInstance>& offer, Handler handler);
  static bool ShowPopups(const std::string& location, Handler handler);
  static bool ShowAll(const std::string& location, const Offers& offers, Handler handler);
  static bool TimeToShowOffersDialog();
  static void CloseCurrent();  // and what would follow it

  Ref<SpecialOfferBase> specialOffer;
  Ref<Button> close;
  FIELDS(PresentableCanvas, Optional(specialOffer), Optional(close))
  void Dismiss() override;

 protected:
  void FirstFrame() override;
  void Gone() override;

 private:
  static bool Show(bool isAuto, const std::string& location, const std::optional<ItemInstance>& offer, Handler handler);
  static void ShowNext(const std::string& location, const Offers& offers, size_t index, const Handler& handler);
  static std::string ViewOf(bool isAuto, const ItemInstance& offer);
};
}
