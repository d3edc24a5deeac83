#include "multiplayer/Awaited.hpp"

#include "base/guid.hpp"
#include "engine/preferences.hpp"
#include "multiplayer/MultiplayerEconomyManager.hpp"
#include "services/backend/backend.hpp"
#include "services/backend/data.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
void OnlineAccount::SignIn(std::function<void()> then) {
  static constexpr auto kId = "onlineCustomId";
  if (!SessionTicket.empty()) return then();
  using engine::Preferences;
  if (!Preferences::Has(kId)) Preferences::Set(kId, NewGuid());
  services::LocalBackend().Call(
      {.operation = "LoginWithCustomID", .arguments = {{"CustomId", Preferences::Text(kId)}, {"CreateAccount", true}}},
      [then](const services::BackendReply& reply) {
        if (reply.error) return;
        SessionTicket = reply.result.value("SessionTicket", "");
        PlayFabId = reply.result.value("PlayFabId", "");
        then();
      });
}

void OnlineAccount::OfferSeats() {
  const auto id = MultiplayerEconomyManager::GameItemId();
  const auto* seat = services::BackendData::Shipped().CatalogItem(id);
  const bool isOffered =
      std::ranges::any_of(PurchaseManager::catalog, [&](const CatalogItem& item) { return item.ItemId == id; });
  if (!seat || isOffered) return;
  PurchaseManager::catalog.push_back(
      {.ItemId = id, .VirtualCurrencyPrices = {{"CN", seat->at("VirtualCurrencyPrices").at("CN").get<int64_t>()}}});
}
}
