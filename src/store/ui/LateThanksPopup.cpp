#include "store/ui/LateThanksPopup.hpp"

#include "app/AppController.hpp"
#include "app/PlayerData.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "engine/preferences.hpp"
#include "store/ui/StoreItemButtonBase.hpp"

namespace cribbage {
using engine::Preferences;

// What each transaction brought, and nothing once he was thanked: the store may report it again.
using Debts = std::map<std::string, std::string>;
static std::string PlaceOf(const std::string& player) { return "store:thanks@" + player; }  // who may be away
static Debts DebtsTo(const std::string& player) {
  Debts debts;
  FromText(Preferences::Text(PlaceOf(player), "{}"), debts);
  return debts;
}
static Debts::iterator FirstDue(Debts& debts) {
  return std::ranges::find_if(debts, [](auto& debt) { return !debt.second.empty(); });
}
static bool IsDue() {
  auto debts = DebtsTo(PlayerData::Owner());
  return FirstDue(debts) != debts.end();
}

void LateThanksPopup::Owe(const std::string& player, const std::string& transaction, const std::string& product) {
  auto debts = DebtsTo(player);
  if (!debts.emplace(transaction, product).second) return;
  Preferences::Set(PlaceOf(player), ToText(debts));
  Preferences::Save();  // once it is confirmed, the store reports it no more
  SayInLobby();
}
void LateThanksPopup::SayInLobby() {
  if (AppController::State() == ApplicationState::MainMenu && IsDue()) PopupManager::ShowPopup(New<LateThanksPopup>());
}

void LateThanksPopup::Initialize(IUIPopupManager& manager) {
  if (IsDue()) manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> LateThanksPopup::ShowPopup() {
  auto debts = DebtsTo(PlayerData::Owner());
  const auto due = FirstDue(debts);
  if (due == debts.end()) return {};
  const auto product = std::exchange(due->second, {});
  Preferences::Set(PlaceOf(PlayerData::Owner()), ToText(debts));

  const auto* known = PlayFabDataStore::GetItemFromDefaultCatalog(product);
  const WaitForDialogResult wait;
  StoreItemButtonBase::Celebrate(known ? *known : CatalogItem{.ItemId = product}, [wait] {
    wait.Complete();
    SayInLobby();  // there may be more
  });
  return wait;
}
}
