#pragma once
#include "store/ui/StoreItemButtonBase.hpp"

namespace cribbage {
// An offer on the shop's counter: its view fills itself, this button sells it.
class SpecialOfferStoreButton : public StoreItemButton {
 public:
  void SetupSaleOffer(const ItemInstance& offerInstance);
  void ReloadData() override {}
  void OnPurchased() override;
};
}
