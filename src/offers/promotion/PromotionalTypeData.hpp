#pragma once
#include "app/assets/AssetIds.hpp"
#include "app/records/CatalogItem.hpp"
#include "app/records/ItemInstance.hpp"
#include "base/counted.hpp"

namespace cribbage {
struct PromotionalTypeID {
  static constexpr auto TOURNAMENT = "tournament", SUBSCRIPTION = "subscription", INVITE_FRIENDS = "inviteFriends",
                        IAP_SALE = "iapSale", FACEBOOK_LOGIN = "fbLogin", EVENT_PERK = "eventPerk", CROSS = "cross",
                        FREE_STORE = "freeStore", IAP_STORE = "iapStore";
};

// One notice among the lobby's news.
struct PromotionalTypeData : Counted {
  std::string PromotionalType, reactionEventName;     // a tap on its card posts the latter
  int Priority = 0;                                   // the lowest comes first
  PromoAreaAssetIdConfig PrefabName{};                // its card
  virtual std::string Subject() const { return {}; }  // tells two notices of one type apart
};
struct CrossPromotionalData : PromotionalTypeData {
  CatalogItem catalogItem;  // of the other game
  std::string urlToOpen, buttonLabel;
  const std::string& gameName() const { return catalogItem.ItemId; }
  std::string Subject() const override { return gameName(); }
};
struct EventPerkPromotionalData : PromotionalTypeData {
  ItemInstance itemData;
  std::string Subject() const override { return itemData.ItemInstanceId; }
};
struct IapSalePromotionalData : PromotionalTypeData {
  ItemInstance itemInstance;
  std::string Subject() const override { return itemInstance.ItemInstanceId; }
};
struct TournamentPromotionalData : PromotionalTypeData {
  std::string tournament;
  std::optional<Utc> finish;
  bool IsCrown = false;
  std::string Subject() const override { return tournament; }
};
}
