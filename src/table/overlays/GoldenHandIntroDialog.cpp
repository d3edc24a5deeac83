#include "table/overlays/GoldenHandIntroDialog.hpp"

#include "table/tutorial/PowerupFtueDialog.hpp"

namespace cribbage {
REGISTER(GoldenHandIntroDialog)

void GoldenHandIntroDialog::Show(PowerupButton& goldenHandButton, std::function<void()> handler) {
  auto* dialog = LoadView<GoldenHandIntroDialog>(AssetTypeConfig::PowerUpFtue, PowerupType::GoldenHand);
  dialog->goldenHandButton = goldenHandButton;
  dialog->completionHandler = std::move(handler);
}
void GoldenHandIntroDialog::FirstFrame() {
  trigger->clicked = [this] { GoldenHandTapped(); };
  if (goldenHandButton) PowerupFtueDialog::PointAt(*arrowButtonTransform, goldenHandButton->Owner());
}
// The first tap takes it up, the second uses it.
void GoldenHandIntroDialog::GoldenHandTapped() {
  if (++tapCount > 2) return;
  trigger->Owner().GetInChildren<Label>()->text = "Tap again";
  if (goldenHandButton) goldenHandButton->ForceActivation();
  if (tapCount == 2) Dismiss();
}
}
