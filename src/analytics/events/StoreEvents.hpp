/*
 * Declares static reporters for stores and spending, built on EventPipeline, with the catalog and
 * product types only declared ahead because they are passed by reference.
 */
#pragma once
#include "analytics/events/EventPipeline.hpp"
#include "core/rules/Enums.hpp"

namespace cribbage {
struct CatalogItem;
struct StoreProduct;

// The stores, and what coins and money are spent on.
struct StoreEvents : EventPipeline {
  static void Log_StoreVisited(std::string_view storeType, bool purchased);
  // An empty itemId stands for a dismissed store.
  static void Log_QuickStore_Result(const std::optional<std::string>& itemId);
  static void Log_FreeStore_Dismissed(int adsViewed);
  static void Health_FreeStore_Timeout(bool recovered);
  static void Log_FreeStuffView(EnumMember dialogType, EnumMember result);
  static void Log_PurchaseConfirmation_Result(std::string_view purchaseId, std::string_view result);
  static void Log_PowerUpStoreVisited(PowerupType type);
  static void Log_PowerUpsLowBalance(QuickStoreType storeType, std::string_view result);
  static void Log_PowerUpsLowBalanceFirst(std::string_view powerUpType, int gamesPlayed, std::string_view result);

  static void LogPurchase(const StoreProduct& product, std::string_view source, std::string_view trigger);
  // Looks for known parts of the id and may send nothing.
  static void LogSpentEventTrack(std::string_view itemId);
  // quantity multiplies the cost of one item; the event may go out after the call returns.
  static void LogSpentCredits(int64_t quantity, const CatalogItem& item, std::string_view source,
                              std::string_view trigger);
  // The same with a quantity of 1.
  static void LogSpentCredits(const CatalogItem& item, std::string_view source, std::string_view trigger);
};
}
