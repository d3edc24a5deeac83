#include "progression/ui/GoldenHandTutorialDialog.hpp"

#include "app/StartArguments.hpp"
#include "app/StorageManager.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/utils/Extensions.hpp"
#include "progression/PowerupManager.hpp"

namespace cribbage {
REGISTER(GoldenHandTutorialDialog)
SCREEN(goldenlesson, "what the golden hand does") { engine::Open<GoldenHandTutorialDialog>(); }

static constexpr auto kShown = "gh_tut_shown";
bool GoldenHandTutorialDialog::HasShownTutorial() { return StorageManager::LocalFlag(kShown); }
void GoldenHandTutorialDialog::SetHasShownTutorial(bool shown) { StorageManager::SetLocalFlag(kShown, shown); }

void GoldenHandTutorialDialog::Show(std::function<void()> handler) {
  if (HasShownTutorial() || !PowerupManager::IsUnlocked(PowerupType::GoldenHand))
    return EventExtensions::SafeInvoke(handler);
  LoadView<GoldenHandTutorialDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::GoldenHandTutorialDialog)
      ->completionHandler = std::move(handler);
}
void GoldenHandTutorialDialog::FirstFrame() {
  SetHasShownTutorial(true);
  for (Tap* tap : {dismissClickArea.Get(), static_cast<Tap*>(done.Get())}) tap->clicked = [this] { Dismiss(); };
}
void GoldenHandTutorialDialog::Dismiss() {
  SetHasShownTutorial(true);
  PresentableCanvas::Dismiss();
}

class GoldenHandTutorialLoop : public engine::StateBehaviour {
  void Left(Machine&) override {
    if (auto* dialog = Owner().GetInParents<GoldenHandTutorialDialog>()) dialog->HasLooped();
  }
};
REGISTER(GoldenHandTutorialLoop)
}
