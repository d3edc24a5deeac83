/*
 * Sells one catalogue item from a card. A tap starts the money purchase, and its answer leads to a
 * notice, an error, or a celebration after which the surrounding store closes. The base card runs
 * this path, while derived cards override what they write on themselves or do once something is
 * bought. Cards are filled at the first frame and again when the store's products are updated,
 * both times from the catalogue item they hold at that moment.
 */
#include "store/ui/StoreItemButtonBase.hpp"

#include "app/NotificationManager.hpp"
#include "app/records/Goods.hpp"
#include "app/utils/TextFormat.hpp"
#include "engine/world.hpp"
#include "store/MoneyPurchase.hpp"
#include "store/NoAdsManager.hpp"
#include "store/StoreManager.hpp"
#include "store/ui/PurchaseSuccessDialog.hpp"
#include "store/ui/StoreCanvas.hpp"
#include "store/ui/StorePurchaseSuccessNotification.hpp"
#include "ui/ErrorCanvas.hpp"
#include "ui/InfoDialog.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
REGISTER(StoreItemButton)
REGISTER(NewStoreItemButton)
REGISTER(NoAdsStoreItemButton)

static int64_t CoinsIn(const CatalogItem& item) {
  // Both an item without a bundle and a bundle without coins give 0, so callers can use the result
  // as a yes or no.
  if (!item.Bundle) return 0;
  const auto coins = item.Bundle->BundledVirtualCurrencies.find("CN");
  return coins == item.Bundle->BundledVirtualCurrencies.end() ? 0 : coins->second;
}

void StoreItemButtonBase::FirstFrame() {
  presentableStore = Owner().GetInParents<PresentableStore>();
  for (Tap* tap : {static_cast<Tap*>(buy.Get()), goods.Get()})
    if (tap) tap->clicked = [this] { PurchaseProduct(); };
  // The observer holds a bare this, so Disabled has to remove it before the card goes away.
  NotificationManager::AddObserver(this, StoreManager::StoreManagerProductsUpdatedNotification,
                                   [this] { ReloadData(); });
  ReloadData();
}
void StoreItemButtonBase::Disabled() { NotificationManager::RemoveObserver(this); }

int64_t StoreItemButtonBase::RealMoneyPrice() const {
  const auto price = catalogItem.VirtualCurrencyPrices.find("RM");
  return price == catalogItem.VirtualCurrencyPrices.end() ? 0 : price->second;
}
std::string StoreItemButtonBase::PriceText() const { return StoreManager::PriceText(catalogItem.ItemId); }

void StoreItemButtonBase::PurchaseProduct(const std::string& from, const std::string& trigger) {
  // A card that was not given its item yet has nothing to buy.
  if (catalogItem.ItemId.empty()) {
    ErrorCanvas::Show("Please, try again later.");
    return;
  }
  // Shared by all cards, so a tap on another card is dropped too while the overlay is up.
  static Ref<ActivityOverlay> overlay;
  if (overlay) return;  // a second finger in the same moment
  overlay = ActivityOverlay::Show();
  // The card may be gone when the answer comes, so the overlay is dismissed before self is
  // checked.
  const auto answered = [self = Ref(*this), overlay = overlay](const PurchaseResult& result) {
    if (overlay) overlay->Dismiss();
    if (!self) return;
    // An error leaves the store open for another try; an answer that is neither in progress,
    // success nor error closes it without a word.
    if (result.inProgress) {
      InfoDialog::ShowPurchaseInProgress();
      self->CloseStore();
    } else if (result.isSuccess()) {
      // This comes before the celebration, so the store already knows of the purchase when it is
      // dismissed at the end.
      self->OnPurchased();
      Celebrate(self->catalogItem, [store = self->presentableStore] {
        NotificationManager::PostNotification(PURCHASED_NOTIFICATION);
        if (store) store->Dismiss();
      });
    } else if (result.isError())
      ErrorCanvas::Show(result.ErrorMessage);
    else
      self->CloseStore();
  };
  MoneyPurchase{catalogItem.ItemId, from, trigger, itemInstance.ItemInstanceId}.Buy(answered);
}
static void Show(std::vector<Goods> goods, const std::string& scene, const std::function<void()>& done) {
  // A change of scene drops the remaining dialogs, but done is still called, so the caller's last
  // step is not lost.
  if (goods.empty() || engine::TheWorld().ActiveScene() != scene) return done();
  const auto first = goods.front();
  goods.erase(goods.begin());
  // Each dialog's end shows the rest of the list: three goods give three dialogs, and the fourth
  // call finds the list empty and calls done.
  const auto next = [=](bool) { Show(goods, scene, done); };
  if (first.id == "CN") return PurchaseSuccessDialog::ShowCoins(int(first.count), next);
  static const std::map<std::string, QuickStoreType> kinds{{"golden.hand", QuickStoreType::GoldenHand},
                                                           {"powerup.undo", QuickStoreType::Undo},
                                                           {"powerup.pointDoubler", QuickStoreType::PointDoubler},
                                                           {"powerup.discardHint", QuickStoreType::DiscardHint}};
  const auto kind = kinds.find(first.id);
  // Goods that are not in the table are shown as the Tickets kind, with their own art.
  PurchaseSuccessDialog::Show(first.art, kind == kinds.end() ? QuickStoreType::Tickets : kind->second, int(first.count),
                              next);
}
void StoreItemButtonBase::Celebrate(const CatalogItem& bought, std::function<void()> done) {
  if (bought.Bundle)
    Show(GoodsIn(bought), engine::TheWorld().ActiveScene(), done);
  else
    StorePurchaseSuccessNotification::Show(std::move(done));  // the landlord says thank you
}
void StoreItemButtonBase::OnPurchased() {
  if (presentableStore) presentableStore->TrackPurchaseHasBeenMade();
}
void StoreItemButtonBase::CloseStore() {
  if (presentableStore) presentableStore->Dismiss();
}

void StoreItemButton::ReloadData() {
  for (auto* label : {&costLabel, &costLabelPro})
    if (*label) (*label)->text = PriceText();
}
void NewStoreItemButton::ReloadData() {
  // Without coins the amount label keeps the text it has.
  if (const auto coins = CoinsIn(catalogItem); coins && amountTextLabel)
    amountTextLabel->text = FormatText("{0:N0}", {coins});
  priceTextLabel->text = PriceText();
}
int64_t NewStoreItemButton::Coins() const { return CoinsIn(catalogItem); }
double NewStoreItemButton::CoinsForOne() const {
  constexpr double kCents = 100;
  const auto* product = StoreManager::IsReady() ? StoreManager::GetStoreProduct(catalogItem.ItemId) : nullptr;
  // Until the platform's product is known, the catalogue's cents stand in: 5000 coins at 499 give
  // 5000 / 4.99, about 1002. A missing price gives 0 and avoids a division by zero.
  const double price = product ? product->price.Real() : double(RealMoneyPrice()) / kCents;
  return price > 0 ? double(Coins()) / price : 0;
}
void NewStoreItemButton::ShowBestValue() {
  if (best) best->SetActive(true);
  if (auto* panel = buy ? buy->Owner().Get<Panel>() : nullptr; panel && lit) panel->surface = lit;
}
void NoAdsStoreItemButton::OnPurchased() {
  NoAdsManager::NoAdsPurchased();
  // The base call must stay, since it tells the store that a purchase was made.
  StoreItemButton::OnPurchased();
}
}
