#pragma once
#include "app/records/ItemInstance.hpp"
#include "engine/living.hpp"

namespace cribbage {
// The pack of a new league opens right after the dialog that celebrates the league.
class SpecialOfferPopupManager : public engine::Living {
 public:
  SpecialOfferPopupManager();

 private:
  void CheckForShowFulscreen(const ItemInstance& offer);
  void ShowDUSFullScreenPopup();
  std::optional<ItemInstance> dusOffer;
};
}
