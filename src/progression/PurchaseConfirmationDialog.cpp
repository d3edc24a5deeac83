/*
 * Asks the player to confirm a purchase at its price in coins, logs the answer and passes it on.
 */
#include "progression/PurchaseConfirmationDialog.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "progression/LeagueManager.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
REGISTER(PurchaseConfirmationDialog)

void PurchaseConfirmationDialog::Show(const CatalogItem& item, std::function<void(bool)> answer) {
  auto& dialog = *LoadView<PurchaseConfirmationDialog>(AssetTypeConfig::GeneralUIView,
                                                       GeneralUIAssetId::PurchaseConfirmationDialog);
  // Keeps a copy of the id, as the item may be gone when the answer comes.
  dialog.completionHandler = [id = item.ItemId, answer = std::move(answer)](bool confirmed) {
    AnalyticsManager::Log_PurchaseConfirmation_Result(id, confirmed ? "Buy" : "Cancel");
    if (answer) answer(confirmed);
  };
  // A difficulty is priced by the medals still missing: with 3 to go, the cost is that of 3.
  const int quantity = item.ItemId.starts_with("difficulty.") ? LeagueManager::MedalsRemaining() : 1;
  const auto cost = PurchaseManager::CostForQuantity(&item, quantity);
  dialog.message->text = FormatText("{0} for <coin> {1:N0}", {item.DisplayName, cost});
}
}
