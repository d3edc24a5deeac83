#include "goals/wheel/SpinWheelSector.hpp"

#include "engine/tween.hpp"

namespace cribbage {
REGISTER(SpinWheelSector)

static void FadeShade(Picture& shade, bool enable) {
  constexpr float kShade = .5f;
  constexpr double kSeconds = .33;
  engine::StopTweens(shade.Owner());
  engine::Fade(shade.Owner(), enable ? kShade : 0, kSeconds);
}
void SpinWheelSector::SetRewardTakedState(bool state) {
  checkBoxObject->SetActive(state);
  if (!state) return;
  rewarded = true;
  checkImgTransform->scale = 0;
  engine::Scale(*checkImgTransform, 1, 1 / 3.).Eased(engine::Ease::Back);
  FadeShade(*takedCheckPanelImage, true);
}
void SpinWheelSector::SetActiveShadow(bool active) {
  if (!rewarded) FadeShade(*shadowImage, active);
}
}
