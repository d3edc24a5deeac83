#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/log.hpp"
#include "offers/PromotionalItemsManager.hpp"
#include "offers/SpecialOfferManager.hpp"
#include "store/ClubSubscriptionManager.hpp"
#include "store/ui/StoreItemButtonBase.hpp"
#include "table/lobby/MainMenuController.hpp"

namespace cribbage {
static constexpr auto clubCard = "legacyLobbySubscriptionsPromo";

void MainMenuController::ObserveOffers() {
  const auto on = [this](NotificationName name, auto tell) { NotificationManager::AddObserver(this, name, tell); };
  on(Notifications::SubscriptionUpdated, [this] { RemoveSpecialOffer(clubCard); });
  on(Notifications::OfferCreated, [this](const Notification& n) {
    if (const auto* offer = n.Data<ItemInstance>()) AddOfferCard(*offer);
  });
  on(Notifications::SpecialOfferExpired, [this](const Notification& n) {
    if (const auto* id = n.Data<std::string>(); id && !IsPromotionalAreaAvailable()) RemoveSpecialOffer(*id);
  });
  on(Notifications::PromotionalSystemUpdated, [this] {
    if (IsPromotionalAreaAvailable()) RemoveAllOffers();
  });
}

bool MainMenuController::IsPromotionalAreaAvailable() const {
  const int count = PromotionalItemsManager::CountPromotionalItems();
  LogInfo("[MainMenuController][IsPromotionalAreaAvailable] check for promo: count: {}", count);
  if (count > 0) LogInfo("[MainMenuController][CreateSpecialOfferMenuCard] promo available, offers is disabled");
  return count > 0;
}

void MainMenuController::LoadOfferCards() {
  if (IsPromotionalAreaAvailable() || IsFirstTimeGameOver()) return;
  NotificationManager::RemoveObserver(this, Notifications::PlayfabLogin);
  if (!PlayFabManager::IsClientLoggedIn())
    return NotificationManager::AddObserver(this, Notifications::PlayfabLogin, &MainMenuController::LoadOfferCards);
  SpecialOfferManager::GetMainMenuCard([self = Ref(*this)](const std::string&, StoreItemButton* card) {
    if (self) self->PlaceOfferCard(card);
  });
  LoadClubCard();
}
void MainMenuController::LoadClubCard() {
  using Club = ClubSubscriptionManager;
  if (!Club::SubscriptionPromoActive() || !Club::PromoDurationActive()) return;
  auto* card = Club::TryGetOfferButton();
  if (!card) return;
  card->catalogItem.ItemId = clubCard;
  PlaceOfferCard(card);
}

void MainMenuController::AddOfferCard(const ItemInstance& offer) {
  if (PromotionalItemsManager::WasActivated() || IsPromotionalAreaAvailable() || IsFirstTimeGameOver()) return;
  if (!PlayFabManager::IsClientLoggedIn()) return LoadOfferCards();
  SpecialOfferManager::GetMainMenuCard(offer, [self = Ref(*this)](const std::string&, StoreItemButton* card) {
    if (self) self->PlaceOfferCard(card);
  });
}

// The newest stands on the far left.
void MainMenuController::PlaceOfferCard(StoreItemButton* card) {
  if (!card || !cardContainer) return;
  card->Owner().SetParent(*cardContainer);
  card->Owner().MoveTo(0);
  specialOfferCards.push_back(card);
  scrollRect->SetPart({0, 0});
}

void MainMenuController::RemoveSpecialOffer(const std::string& instanceId) {
  const auto& offers = PlayFabManager::Offers();
  const auto known =
      std::find_if(offers.begin(), offers.end(), [&](auto& o) { return o.ItemInstanceId == instanceId; });
  const std::string itemId = known == offers.end() ? instanceId : known->ItemId;
  const auto found = std::find_if(specialOfferCards.begin(), specialOfferCards.end(), [&](auto& card) {
    return card &&
           (card->itemInstance.ItemInstanceId == instanceId || (!itemId.empty() && card->catalogItem.ItemId == itemId));
  });
  if (found == specialOfferCards.end()) return;
  (*found)->Owner().Destroy();
  specialOfferCards.erase(found);
}
void MainMenuController::RemoveAllOffers() {
  for (auto& card : std::exchange(specialOfferCards, {}))
    if (card) card->Owner().Destroy();
}
}
