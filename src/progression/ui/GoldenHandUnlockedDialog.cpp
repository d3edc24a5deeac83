#include "progression/ui/GoldenHandUnlockedDialog.hpp"

#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/utils/Extensions.hpp"
#include "progression/PowerupManager.hpp"
#include "progression/UnlockManager.hpp"

namespace cribbage {
REGISTER(GoldenHandUnlockedDialog)
SCREEN(goldenhand, "the golden hand's first time") { GoldenHandUnlockedDialog::Show({}, true); }

void GoldenHandUnlockedDialog::Show(std::function<void()> handler, bool force) {
  if (!force && PowerupManager::IsUnlocked(PowerupType::GoldenHand)) return EventExtensions::SafeInvoke(handler);
  LoadView<GoldenHandUnlockedDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::GoldenHandUnlockedDialog)
      ->completionHandler = std::move(handler);
}
void GoldenHandUnlockedDialog::Dismiss() {
  UnlockManager::UnlockItem(UnlockType::GoldenHand);
  MomentDialog::Dismiss();
}
}
