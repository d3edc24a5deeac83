#pragma once
#include "store/ui/StoreCanvas.hpp"

namespace cribbage {
// One thing in a bundle, and how many.
class BundleItem : public Component {
 public:
  std::string itemID;  // empty: free
  Ref<Label> amountText;
  Ref<Picture> itemIconImage;
  FIELDS(Component, itemID, amountText, itemIconImage)
  bool IsEmpty() const { return itemID.empty(); }
  void Show(const std::string& id, int64_t amount);
};
class BundleStoreItemController : public StoreItemButtonBase {
 public:
  Ref<Label> titleTextLabel, priceTextLabel, contentTextLabel;
  Ref<Picture> masterImageIcon;
  std::vector<Ref<BundleItem>> slots;
  FIELDS(StoreItemButtonBase, titleTextLabel, priceTextLabel, contentTextLabel, masterImageIcon, slots)
  void ReloadData() override;

 private:
  void FillSlots();
};

// The larger main store: bundles first, then the coins. Condensed it shows the best of both and the way to the rest.
class BundleStoreCanvas : public StoreCanvas {
 public:
  Ref<Scroll> scrollPosition;
  Ref<Object> bundleTransform, itemTransform;
  Ref<Tap> moreOffersButton;
  FIELDS(StoreCanvas, scrollPosition, bundleTransform, itemTransform, moreOffersButton)
  void MoreOffersPress();
  void Dismiss() override;

 protected:
  void Created() override;
  void LoadStoreItems(std::function<void()> handler) override;

 private:
  void PlaceSales();
  void PlaceClub();
  void PlaceBundles();
  void PlaceNoAdsBundle();
  void PlaceItems();
  engine::Routine RemoveOffer(ItemInstance offer);
  bool noAdsBundleActive = false, subscriptionBundleActive = false, _itemPurchased = false;
};
}
