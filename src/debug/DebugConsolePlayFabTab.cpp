#include "backend/PlayFabManager.hpp"
#include "debug/TabPanel.hpp"
#include "engine/only_while.hpp"
#include "goals/ui/RechargingChallenge.hpp"
#include "progression/ui/GoldenHandVideoAdDialog.hpp"
#include "ui/ErrorCanvas.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
// Offers and items from the back end.
class DebugConsolePlayFabTab : public TabPanel {
 public:
  void GrantSelectedListOffer();
  void GrantNoAdsItem() { GrantItem("kv.removeads"); }
  void GrantShotgunItem() { GrantItem("game.Shotgun"); }
  void GrantMugginsItem() { GrantItem("game.Muggins"); }
  void GrantCustomItemItem() { GrantItem(itemIdInputField->Text()); }
  void LogGameOverEvent();
  void CVA_GoldenHand_Trigger() { GoldenHandVideoAdDialog::SetForceNextDisplay(true); }
  void CVA_GoldenHand_Reset();
  void CVA_Recharging_Reset() { PlayFabManager::SetIntValue(RechargingChallenge::NEXT_CHALLENGE_COUNT, 0); }

  Ref<DropDown> offerDropdown;
  Ref<DebugInputField> itemIdInputField;
  FIELDS(TabPanel, offerDropdown, itemIdInputField, &DebugConsolePlayFabTab::GrantSelectedListOffer,
         &DebugConsolePlayFabTab::GrantNoAdsItem, &DebugConsolePlayFabTab::GrantShotgunItem,
         &DebugConsolePlayFabTab::GrantMugginsItem, &DebugConsolePlayFabTab::GrantCustomItemItem,
         &DebugConsolePlayFabTab::LogGameOverEvent, &DebugConsolePlayFabTab::CVA_GoldenHand_Trigger,
         &DebugConsolePlayFabTab::CVA_GoldenHand_Reset, &DebugConsolePlayFabTab::CVA_Recharging_Reset)

 protected:
  void Enabled() override;

 private:
  void FillOffers(const GetCatalogItemsResult* result, const PlayFabError* error);
  static void GrantOffer(const std::string& offerId);
  static void GrantItem(const std::string& itemId);
  std::vector<std::string> offerList;
};
REGISTER(DebugConsolePlayFabTab)

void DebugConsolePlayFabTab::Enabled() {
  PlayFabManager::GetCatalogItems(
      "Offers", engine::OnlyWhile(*this, [this](auto* result, auto* error) { FillOffers(result, error); }));
}
void DebugConsolePlayFabTab::FillOffers(const GetCatalogItemsResult* result, const PlayFabError* error) {
  if (error) return LogError("Error getting offers: {}", error->ErrorMessage);
  offerList.clear();
  for (auto& item : result->Catalog) offerList.push_back(item.ItemId);
  std::sort(offerList.begin(), offerList.end());
  offerDropdown->SetOptions(offerList);
}

void DebugConsolePlayFabTab::GrantSelectedListOffer() {
  if (offerList.empty()) throw std::runtime_error("no offers have arrived yet");
  GrantOffer(offerList.at(size_t(offerDropdown->chosen)));
}
void DebugConsolePlayFabTab::GrantOffer(const std::string& offerId) {
  LogInfo("Granting offer: {}", offerId);
  const auto overlay = ActivityOverlay::Show();
  PlayFabManager::GrantOffer(offerId, [overlay](const PlayFabOffers::Instances&, const std::string& error) {
    if (overlay) overlay->Dismiss();
    if (!error.empty()) ErrorCanvas::Show(error);
  });
}
void DebugConsolePlayFabTab::GrantItem(const std::string& itemId) {
  const auto overlay = ActivityOverlay::Show();
  PlayFabManager::GrantItem(itemId, [overlay](const std::string&, const PlayFabError* error) {
    if (overlay) overlay->Dismiss();
    if (error) ErrorCanvas::Show(ToText(*error, NamedForm));
  });
}

void DebugConsolePlayFabTab::LogGameOverEvent() {
  PlayFabManager::LogEvent(
      "Game_GameOver", PlayFabManager::Parameters("GameMode", "Classic", "Difficulty", "Platinum", "PlayerWon", true));
}
void DebugConsolePlayFabTab::CVA_GoldenHand_Reset() {
  using Offer = GoldenHandVideoAdDialog;
  Offer::SetLastGameDisplayed(0), Offer::SetConsecutiveRejectionCount(0), Offer::SetNextGameCount(0);
  Offer::SetForceNextDisplay(false);
}
}
