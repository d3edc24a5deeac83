#include "debug/DebugNoAdsResetter.hpp"

#include "app/AppController.hpp"
#include "backend/PlayFabManager.hpp"
#include "services/store/platform_store.hpp"
#include "store/NoAdsManager.hpp"
#include "store/StoreManager.hpp"
#include "ui/ConfirmDialog.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
using Ids = std::vector<std::string>;

static void ResetterLog(LogKind kind, const std::string& message) { LogLine(kind, "[DebugNoAdsResetter] {}", message); }

engine::Task<> DebugNoAdsResetter::ResetPurchases() {
  constexpr double kPatience = 30;
  ResetterLog(LogKind::Info, "Resetting...");
  const auto products = std::make_shared<std::optional<Ids>>();
  PlayFabManager::GetRealMoneyCatalogItemIds([products](const Ids& ids) {
    if (!ids.empty()) *products = ids;  // an unreachable catalogue tells of none
  });
  const auto hasAll = [products] { return *products && StoreManager::IsStoreAvailable(); };
  const double end = engine::TheClock().Real() + kPatience;
  co_await engine::Until([=] { return hasAll() || engine::TheClock().Real() > end; });
  if (!hasAll()) throw std::runtime_error("the store or its catalogue doesn't answer: nothing was reset");
  for (auto& id : **products) {
    if (!NoAdsManager::CheckNoAdsID(id)) continue;
    ResetterLog(LogKind::Info, "Confirming purchase: " + id);
    try {
      services::ThePlatformStore().TakeBack(id);
    } catch (const std::exception& error) {
      ResetterLog(LogKind::Error, fmt::format("Exception while confirming purchase: {}", error.what()));
    }
  }
  ResetterLog(LogKind::Info, "Resetting is done");
}

static engine::Task<> ResetAll() {
  const auto overlay = ActivityOverlay::Show();
  try {
    co_await DebugNoAdsResetter::ResetPurchases();
  } catch (const std::exception& error) {
    ResetterLog(LogKind::Error, error.what());
    if (overlay) overlay->Dismiss();
    co_return;
  }
  AppController::ResetApplication();
}
void DebugNoAdsResetter::AskAndResetApplication() {
  auto& dialog = ConfirmDialog::Show([](bool confirmed) {
    if (confirmed) ResetAll().Forget();
  });
  if (dialog.message) dialog.message->text = "The player on this device is lost, and the game ends.";
}
}
