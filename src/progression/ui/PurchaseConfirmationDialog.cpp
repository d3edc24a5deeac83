#include "progression/ui/PurchaseConfirmationDialog.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/utils/Extensions.hpp"
#include "app/utils/TextFormat.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/DifficultyAssetABTestController.hpp"
#include "progression/LeagueManager.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
REGISTER(PurchaseConfirmationDialog)
SCREEN(confirm, "a purchase for coins: confirm:difficulty.Gold") {
  PlayFabManager::GetDefaultCatalogItem(word.empty() ? "game.Muggins" : word, [](const CatalogItem* item) {
    if (item) PurchaseConfirmationDialog::Show(*item, {});
  });
}

void PurchaseConfirmationDialog::Show(const CatalogItem& item, Answer handler) {
  auto& dialog = *LoadView<PurchaseConfirmationDialog>(AssetTypeConfig::GeneralUIView,
                                                       GeneralUIAssetId::PurchaseConfirmationDialog);
  dialog.item = item;
  dialog.handler = std::move(handler);
}

void PurchaseConfirmationDialog::FirstFrame() {
  confirm->clicked = [this] { ConfirmPurchase(); };
  cancel->clicked = [this] { CancelPurchase(); };
  int64_t price = PurchaseManager::GetCoinCost(&item);
  descriptionLabel->text = item.Description.empty() ? item.DisplayName : item.Description;
  if (item.HasTag("Difficulty")) {
    price *= LeagueManager::MedalsRemaining();
    if (const auto* league = LeagueManager::GetDifficultyAsset(PurchaseManager::GetLeagueType(&item))) {
      descriptionLabel->text = FormatText("{0} {1}", {league->Name, "DIFFICULTY"});
      iconPlaceholder->art.name = league->Icon;
    }
  } else if (item.HasTag("GameMode")) {
    iconPlaceholder->art.name = PurchaseManager::GetGameMode(&item) == GameMode::Muggins ? "glass" : "mat";
  } else if (item.HasTag("GoldenHand")) {
    iconPlaceholder->art.name = "GolderHandCenteredIcon";
  }
  purchaseAmountLabel->text = FormatText("{0:N0}", {price});
}
void PurchaseConfirmationDialog::Finish(bool isConfirmed) {
  confirmed = isConfirmed;
  Dismiss();
}
void PurchaseConfirmationDialog::Tell() { EventExtensions::SafeInvoke(std::exchange(handler, {}), confirmed); }
void PurchaseConfirmationDialog::Dismiss() {
  AnalyticsManager::Log_PurchaseConfirmation_Result(item.ItemId, confirmed ? "Buy" : "Cancel");
  const Ref self(*this);
  Tell();
  if (self) PresentableCanvas::Dismiss();
}
}
