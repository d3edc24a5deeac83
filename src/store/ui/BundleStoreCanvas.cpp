#include "store/ui/BundleStoreCanvas.hpp"

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/records/Goods.hpp"
#include "app/utils/TextFormat.hpp"
#include "backend/PlayFabManager.hpp"
#include "offers/ActiveOfferProvider.hpp"
#include "offers/ui/OfferCards.hpp"
#include "store/NoAdsManager.hpp"
#include "store/club/ClubSubscriptionManager.hpp"
#include "store/ui/SpecialOfferStoreButton.hpp"
#include "store/ui/StoreDismissBehaviourController.hpp"

namespace cribbage {
REGISTER(BundleItem)
REGISTER(BundleStoreItemController)
REGISTER(BundleStoreCanvas)

void BundleItem::Show(const std::string& id, int64_t amount) {
  itemID = id;
  amountText->text = FormatText(id == "CN" ? "{0:N0}" : "x{0}", {amount});
  if (const auto goods = GoodsOf(id, amount); !goods.art.empty()) itemIconImage->art.name = goods.art;
  Owner().SetActive(true);
}

void BundleStoreItemController::ReloadData() {
  priceTextLabel->text = PriceText();
  if (catalogItem.ItemId.empty() || catalogItem.DisplayName.empty()) return;  // keeps what its view says
  titleTextLabel->text = catalogItem.DisplayName;
  contentTextLabel->text = catalogItem.Description;
  FillSlots();
  BundleStoreItemCustomData data;
  if (storeItem.CustomData.is_object()) FromJson(storeItem.CustomData, data);
  if (!data.iconName.empty()) masterImageIcon->art.name = data.iconName;
}
void BundleStoreItemController::FillSlots() {
  if (!catalogItem.Bundle) return;
  const auto contents = GoodsIn(catalogItem);
  for (size_t i = 0; i < slots.size(); ++i)
    i < contents.size() ? slots[i]->Show(contents[i].id, contents[i].count) : slots[i]->Owner().SetActive(false);
}

void BundleStoreCanvas::Created() {
  StoreCanvas::Created();
  moreOffersButton->clicked = [this] { MoreOffersPress(); };
}
void BundleStoreCanvas::MoreOffersPress() {
  Show(
      [self = Ref(*this)] {
        if (self) self->Dismiss();
      },
      true);
}

static bool IsNoAds(const Ref<StoreItemButtonBase>& card) {
  return card && NoAdsManager::CheckNoAdsID(card->storeItem.ItemId);
}
static bool IsClub(const Ref<StoreItemButtonBase>& card) {
  return card && SubscriptionUtils::IsSubscriptionItem(card->catalogItem);
}
static size_t CountShown(const Object& area) {
  const auto& cards = area.Children();
  return size_t(
      std::count_if(cards.begin(), cards.end(), [](auto& card) { return card->Alive() && card->ActiveSelf(); }));
}
constexpr size_t kBundlesAtFirst = 2, kItemsAtFirst = 3;

void BundleStoreCanvas::LoadStoreItems(std::function<void()> handler) {
  for (auto& model : storeDataModel) LoadStoreItemButton(model);
  PlaceSales();
  PlaceClub();
  PlaceBundles();
  PlaceNoAdsBundle();
  PlaceItems();
  MarkBestValue();
  handler();
  NotificationManager::AddObserver(this, PlayFabManager::OfferConsumedNotification, [this](const Notification& n) {
    if (const auto* offer = n.Data<ItemInstance>()) StartRoutine(RemoveOffer(*offer));
  });
  NotificationManager::AddObserver(this, StoreItemButtonBase::PURCHASED_NOTIFICATION,
                                   [this] { _itemPurchased = true; });
}
void BundleStoreCanvas::PlaceSales() {
  for (auto& offer : ActiveOfferProvider::GetActiveOffers()) {
    const bool isSale = ActiveOfferProvider::CheckForRevampedSaleOfferClass(offer);
    const auto view = isSale ? OfferCards::StoreView(offer) : "";
    if (view.empty()) continue;
    auto& card = engine::Make<SpecialOfferStoreButton>(view, *bundleTransform);
    card.Owner().MoveTo(0);
    card.source = storeIdentifier;
    card.SetupSaleOffer(offer);
    storeSpecialOfferButtons.push_back(card);
  }
}
// While it is promoted, it stands among the bundles.
void BundleStoreCanvas::PlaceClub() {
  using Club = ClubSubscriptionManager;
  const bool hasRoom = isExtendedState || CountShown(*bundleTransform) < kBundlesAtFirst;
  const auto card = std::find_if(storeItemButtons.begin(), storeItemButtons.end(), IsClub);
  if (!hasRoom || card == storeItemButtons.end() || !Club::CheckPromoOnDuration() || Club::CheckForActiveSale()) return;
  (*card)->Owner().SetParent(*bundleTransform);
  subscriptionBundleActive = true;
}
void BundleStoreCanvas::PlaceBundles() {
  for (auto& card : storeItemButtons) {
    if (!card->catalogItem.HasTag("Bundle")) continue;
    if (isExtendedState || CountShown(*bundleTransform) < kBundlesAtFirst)
      card->Owner().SetParent(*bundleTransform);
    else
      card->Owner().SetActive(false);
  }
}
void BundleStoreCanvas::PlaceNoAdsBundle() {
  if (NoAdsManager::HasRemoveAdsSale() || AppController::AdsDisable()) return;
  if (!isExtendedState && CountShown(*bundleTransform) >= kBundlesAtFirst) return;
  const auto found = std::find_if(storeItemButtons.begin(), storeItemButtons.end(), IsNoAds);
  if (found == storeItemButtons.end()) return;
  (*found)->Owner().SetParent(*bundleTransform);
  noAdsBundleActive = true;
}
void BundleStoreCanvas::PlaceItems() {
  size_t shown = 0;
  for (auto& card : storeItemButtons) {
    if (card->catalogItem.HasTag("Bundle") || (noAdsBundleActive && IsNoAds(card)) ||
        (subscriptionBundleActive && IsClub(card)))
      continue;
    card->Owner().SetParent(*itemTransform);
    card->Owner().SetActive(isExtendedState || shown++ < kItemsAtFirst);
  }
  auto& more = moreOffersButton->Owner();
  more.MoveTo(more.Parent()->Children().size() - 1);
  more.SetActive(!isExtendedState);
}
engine::Routine BundleStoreCanvas::RemoveOffer(ItemInstance offer) {
  co_await engine::NextFrame();  // its card has still to say thank you
  std::erase_if(storeSpecialOfferButtons, [&](auto& card) {
    const bool isOver = !card || card->itemInstance.ItemId == offer.ItemId;
    if (isOver && card) card->Owner().Destroy();
    return isOver;
  });
}
void BundleStoreCanvas::Dismiss() {
  const bool offersMore = !_itemPurchased;
  StoreCanvas::Dismiss();
  if (offersMore) StoreDismissBehaviourController::ShowDismissDialogsWithCloseCurrent();
}
}
