#include "offers/promotion/PromotionalItemsManager.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerRecord.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/Experiments.hpp"
#include "offers/ActiveOfferProvider.hpp"
#include "offers/SinglePlayerEventsManager.hpp"
#include "offers/promotion/PromotionalTypeSystem.hpp"
#include "store/club/ClubSubscriptionManager.hpp"

namespace cribbage {
using News = PromotionalItemsManager;
using Club = ClubSubscriptionManager;
static PlayerRecord<bool> newsWereActivated{"NewLobbyWasActivated"};
struct DeliveredNews {
  News::Items items;
};
static News::Items& DeliveredItems() { return PlayerData::Of<DeliveredNews>().items; }

News::PromotionalItemsManager() {
  NotificationManager::AddObserver(this, Notifications::SubscriptionUpdated, &News::PostUpdateNotification);
}
News::~PromotionalItemsManager() = default;

// Once in a run of the game; but the lobby may ask before anything is served.
void News::RegisterSystems(const std::string& configId) {
  if (!_registeredChekersSystems.empty()) return;
  const auto& configurations = *PlayFabManager::TitleData().promotionalAreaConfig;
  const auto found = configurations.find(configId);
  if (found == configurations.end()) return;
  _defaultCapacity = found->second.defaultCapacity;
  int priority = 0;
  for (auto& entry : found->second.promotionalOrder)
    if (auto system = PromotionalTypeSystem::TryGetPromotionalCheckerByID(entry, ++priority))
      _registeredChekersSystems.push_back(std::move(system));
}

void News::CheckForActivation() {
  const auto club = Club::Info();
  if (!club || *newsWereActivated) return;
  const bool hasOffers = ActiveOfferProvider::HasAvailableOffers();  // events are offers, too
  const bool isClubOpen = club->WithSubscription && (Club::PromoDurationActive() || Club::IsSubscriptionsActivated());
  if (hasOffers || isClubOpen) newsWereActivated.Set(true);
}
bool News::WasActivated() { return *newsWereActivated; }

News::Items News::CollectPromotionalItems() {
  RegisterSystems(ABTestPromotionalTypesOrder::ConfigID());
  CheckForActivation();
  Items items;
  if (!WasActivated()) return items;
  for (auto& system : _registeredChekersSystems)
    if (!CheckOnBanned(system->ID()))
      for (auto& item : system->GetPromotionalItmes(isForTester)) items.push_back(item);
  std::stable_sort(items.begin(), items.end(), [](auto& a, auto& b) { return a->Priority < b->Priority; });
  const auto capacity = size_t(std::max(0, _defaultCapacity));
  items.resize(items.size() < capacity ? 0 : capacity);
  return items;
}
News::Items News::GetPromotionalItems() {
  if (!ABTestPromotionalTypesOrder::WithOrderRules()) return {};
  auto items = Instance().CollectPromotionalItems();
  if (PlayFabManager::HasValue(NEW_PROMOTIONAL_AREA)) DeliveredItems() = std::move(items);
  return DeliveredItems();
}
bool News::IsPromoAvailable() {
  const int capacity = Instance()._defaultCapacity;
  return capacity > 0 && int(DeliveredItems().size()) >= capacity;
}
void News::PostUpdateNotification() { NotificationManager::PostNotification(Notifications::PromotionalSystemUpdated); }

void News::SwitchBannedItem(const std::string& typeID) {
  auto& banned = Instance()._promoBannedList;
  if (std::erase(banned, typeID) == 0) banned.push_back(typeID);
  PostUpdateNotification();
}
bool News::CheckOnBanned(const std::string& typeID) {
  const auto& banned = Instance()._promoBannedList;
  return std::find(banned.begin(), banned.end(), typeID) != banned.end();
}
std::vector<std::string> News::GetAllRegisteredPromotionalTypes() {
  Instance().RegisterSystems(ABTestPromotionalTypesOrder::ConfigID());
  std::vector<std::string> types;
  for (auto& system : Instance()._registeredChekersSystems)
    if (std::find(types.begin(), types.end(), system->ID()) == types.end()) types.push_back(system->ID());
  return types;
}

void News::ShowToTester(const std::string& typeID) {
  auto& news = Instance();
  news._registeredChekersSystems.clear();
  news.RegisterSystems("All");
  news._promoBannedList = GetAllRegisteredPromotionalTypes();
  if (std::erase(news._promoBannedList, typeID) == 0) throw std::runtime_error("no such news: " + typeID);
  news.isForTester = true;
  newsWereActivated.Set(true);
  PlayFabManager::SetBoolValue(NEW_PROMOTIONAL_AREA, true);
  PostUpdateNotification();
}
}
