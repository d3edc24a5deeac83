#pragma once
#include "app/records/ItemInstance.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// An offer where it waits for its player; null for one that has no view for that place.
struct OfferCards {
  static Object* MakeLobbyCard(const ItemInstance& offer, Object& parent);
  static Object* MakePopper(const ItemInstance& offer, Object& parent);  // small, at the edge of the table
  static std::string StoreView(const ItemInstance& offer);
  static std::string FullScreenView(const ItemInstance& offer);
};
}
