#pragma once
#include "app/records/CatalogItem.hpp"
#include "app/records/CustomData.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
class SpecialOfferTestController;

class SpecialOfferListItem : public Component {
 public:
  void SetItem(const CatalogItem& item, SpecialOfferTestController& controller);

  CatalogItem catalogItem;
  Ref<Label> itemLabel;
  Ref<Button> button;
  FIELDS(Component, itemLabel, button)
};

// Checks every offer of the catalogue, then grants, shows and takes back each that has a dialog. What is wrong stands
// in the log.
class SpecialOfferTestController : public PresentableCanvas {
 public:
  using Offers = std::vector<CatalogItem>;
  void LoadOffers();
  void LoadOffer(const CatalogItem& catalogItem);
  engine::Routine CheckOffers(Offers offers);
  std::vector<std::string> errors;  // of the last run
  bool isDone = false;

  Ref<Object> offerListScrollView;
  engine::View itemPrefab;
  FIELDS(PresentableCanvas, offerListScrollView, itemPrefab)

 private:
  engine::Routine CheckBundle(CatalogItem item, OfferCustomData data);
  void CheckPath(const CatalogItem& item, const std::string& path, const std::string& bundle,
                 const std::vector<std::string>& assets);
  void CheckPurchase(const CatalogItem& item, const OfferCustomData& data);
  engine::Routine CheckDialog(CatalogItem item);
};
}
