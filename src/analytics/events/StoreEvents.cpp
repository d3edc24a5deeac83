/*
 * Reports visits to the stores, the outcome of their dialogs, and the spending of money and coins.
 * Visits and dialogs go straight to the pipeline, some with a name built from the store or
 * power-up. A purchase with money is handed to the Facebook service directly, while spent coins
 * are first joined with the last money purchase through PurchaseManager and PlayFabManager, and
 * logged when that lookup calls back. A flag in PurchaseManager is the state that links the two
 * kinds of spending.
 */
#include "analytics/events/StoreEvents.hpp"

#include "app/AppController.hpp"
#include "app/SessionManager.hpp"
#include "app/records/CatalogItem.hpp"
#include "backend/PlayFabManager.hpp"
#include "services/analytics/facebook_events.hpp"
#include "store/PurchaseManager.hpp"
#include "store/StoreManager.hpp"

namespace cribbage {
void StoreEvents::Log_StoreVisited(std::string_view storeType, bool purchased) {
  Send("Store_Visited", {}, "StoreType", storeType, "Result", purchased ? "purchased" : "abandoned");
}
void StoreEvents::Log_QuickStore_Result(const std::optional<std::string>& itemId) {
  // No item means the store was closed without buying: an id x gives Bought_x, none gives Dismiss.
  Send("Store_QuickStore", 1, "Result", itemId ? "Bought_" + *itemId : "Dismiss");
}
void StoreEvents::Log_FreeStore_Dismissed(int adsViewed) { Send("Store_Free", 1, "AdsViewed", adsViewed); }
void StoreEvents::Health_FreeStore_Timeout(bool recovered) {
  Send("Health_FreeStore_Timeout", 1, "Recovered", recovered);
}
void StoreEvents::Log_FreeStuffView(EnumMember dialogType, EnumMember result) {
  // Short forms for the event name: OfferWall gives FreeStuff_OW_View, and a type not listed here
  // gives FreeStuff_Unknown_View.
  static const std::map<std::string_view, const char*> identifiers{
      {"Legacy", "Legacy"}, {"OfferWall", "OW"}, {"NoOfferWall", "noOW"}};
  const auto found = identifiers.find(dialogType.name);
  const auto* identifier = found == identifiers.end() ? "Unknown" : found->second;
  Send(fmt::format("FreeStuff_{}_View", identifier), {}, "Result", result);
}
void StoreEvents::Log_PurchaseConfirmation_Result(std::string_view purchaseId, std::string_view result) {
  Send("PurchaseConfirm_Result", 1, purchaseId, result, "Result", result);
}
void StoreEvents::Log_PowerUpStoreVisited(PowerupType type) {
  Send("powerup_store_visited", {}, "af_powerup_type", type, "session", SessionManager::SessionCount());
}
void StoreEvents::Log_PowerUpsLowBalance(QuickStoreType storeType, std::string_view result) {
  SendAndShow(EnumAnalyticType::gamePlay, fmt::format("PowerUp_{}_LowBalance", Name(storeType)), {}, "Result", result);
}
void StoreEvents::Log_PowerUpsLowBalanceFirst(std::string_view powerUpType, int gamesPlayed, std::string_view result) {
  Send(fmt::format("PowerUp_{}_LowBalanceFirst", powerUpType), {}, "GamesPlayed", gamesPlayed, "Result", result);
}

// Real money goes to the social network past all filters.
void StoreEvents::LogPurchase(const StoreProduct& product, std::string_view source, std::string_view trigger) {
  if (AppController::IsDebug()) return;
  SafeInvoke([&] {
    services::TheFacebookEvents().LogPurchase(
        product.price, product.currencyCode,
        ParametersOf("PurchaseName", product.storeId, "Location", source, "Trigger", trigger));
  });
}

void StoreEvents::LogSpentEventTrack(std::string_view itemId) {
  // Parts of item ids, tried from the top; the first one contained in the id wins, and case
  // counts. An id such as powerup.undo.3 gives currency_spent_undo, and one that matches no part
  // sends nothing.
  static constexpr std::pair<std::string_view, const char*> events[] = {
      {"instantCompleteChallenge", "currency_spent_instantCompleteChallenge"},
      {"difficulty", "currency_spent_difficultyUnlock"},
      {"goldenHands", "currency_spent_goldenHand"},
      {"powerup.pointDoubler", "currency_spent_pointDoubler"},
      {"powerup.undo", "currency_spent_undo"},
      {"Muggins", "currency_spent_muggins"},
      {"Shotgun", "currency_spent_shotgun"},
      {"skipChallengeTimer", "currency_spent_skipChallengeTimer"}};
  for (auto& [part, event] : events)
    if (itemId.find(part) != itemId.npos) return Send(event, {});
}

// The last purchase with money is named by the first one with coins after it.
static std::string TakePreviousPurchase() {
  // Read before the flag is set below, or the id would never be handed out.
  const auto previous = PurchaseManager::HasLoggedPreviousPurchase() ? "" : PurchaseManager::PreviousPurchaseId();
  PurchaseManager::SetHasLoggedPreviousPurchase(true);
  return previous;
}
void StoreEvents::LogSpentCredits(int64_t quantity, const CatalogItem& item, std::string_view source,
                                  std::string_view trigger) {
  SafeInvoke([&] {
    // Cost of one item times quantity: 3 items at 50 coins give 150.
    const auto coins = float(PurchaseManager::GetCoinCost(&item) * quantity);
    Json parameters = ParametersOf("fb_content_type", item.ItemId, "fb_description", item.DisplayName, "Location",
                                   source, "Trigger", trigger);
    if (AppController::IsPaidUser()) parameters["PaidContentType"] = item.ItemId;
    // The callback copies coins and parameters, since it may run after this method has returned,
    // and is mutable because it adds to its own copy.
    PlayFabManager::GetRealMoneyCatalogItem(TakePreviousPurchase(), [=](const CatalogItem* previous) mutable {
      if (previous) parameters["PostPurchasedContentType"] = previous->ItemId;
      // An inner SafeInvoke, because the outer one no longer surrounds a callback that runs later.
      // A null previous only leaves out the extra key.
      SafeInvoke([&] { LogEvent("fb_mobile_spent_credits", coins, parameters); }, "LogSpentCredits");
    });
  });
}
void StoreEvents::LogSpentCredits(const CatalogItem& item, std::string_view source, std::string_view trigger) {
  LogSpentCredits(1, item, source, trigger);
}
}
