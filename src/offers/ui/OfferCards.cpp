#include "offers/ui/OfferCards.hpp"

#include "app/AppManager.hpp"
#include "app/assets/SaleAssets.hpp"
#include "offers/ActiveOfferProvider.hpp"
#include "offers/SpecialOfferManager.hpp"
#include "offers/ui/SpecialOfferBase.hpp"
#include "offers/ui/SpecialOfferPopper.hpp"

namespace cribbage {
using Sale = RevampedSaleAssets;
static std::string ViewOf(const ItemInstance& offer, std::string (Sale::*revamped)(const CustomData&) const,
                          std::string (*legacy)(const ItemInstance&)) {
  if (!ActiveOfferProvider::CheckForRevampedSaleOfferClass(offer)) return legacy(offer);
  const auto view = (AppManager::GetAssetByName<Sale>(AssetTypeConfig::RevampedSale)->*revamped)(offer.CustomData);
  if (view.empty()) LogError("the offer {} names no view", offer.ItemId);
  return view;
}
std::string OfferCards::StoreView(const ItemInstance& offer) {
  return ViewOf(offer, &Sale::GetStoreCardPrefab, SpecialOfferManager::GetStorePrefab);
}
std::string OfferCards::FullScreenView(const ItemInstance& offer) {
  return ViewOf(offer, &Sale::GetFullScrenDialogPrefab, SpecialOfferManager::GetDialogPrefab);
}

static Object* MakeCard(const std::string& view, const std::string& location, const ItemInstance& offer,
                        Object& parent) {
  if (view.empty()) return nullptr;
  auto& card = engine::Make(view, parent);
  if (auto* sale = card.Get<SpecialOfferBase>()) sale->location = location, sale->itemInstance = offer;
  if (auto* popper = card.Get<SpecialOfferPopper>()) popper->location = location, popper->item = offer;
  return &card;
}
Object* OfferCards::MakeLobbyCard(const ItemInstance& offer, Object& parent) {
  return MakeCard(ViewOf(offer, &Sale::GetLobbyCardPrefab, SpecialOfferManager::GetMainMenuCardPrefab), "MainMenu",
                  offer, parent);
}
Object* OfferCards::MakePopper(const ItemInstance& offer, Object& parent) {
  return MakeCard(ViewOf(offer, &Sale::GetPopperPrefab, SpecialOfferManager::GetPopperPrefab), "Popper", offer, parent);
}
}
