/*
 * Opens the level-up view with a melody, and fills in its texts once its first frame comes.
 */
#include "progression/LevelUpDialog.hpp"

#include "app/SoundManager.hpp"
#include "app/utils/TextFormat.hpp"

namespace cribbage {
REGISTER(LevelUpCanvas)

void LevelUpDialog::Show(int64_t level, const GameBoard&, std::function<void()> closed) {
  auto& view =
      *PresentableCanvas::LoadView<LevelUpCanvas>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::LevelUpDialog);
  // Has to be set before FirstFrame, which reads the level only once, for both texts.
  view.level = level;
  view.completionHandler = std::move(closed);
  SoundManager::PlaySound("wheel_reward_melody");
}
void LevelUpCanvas::FirstFrame() {
  levelLabel->text = std::to_string(level);
  message->text = FormatText("You have reached level {0}!", {level});
  done->clicked = [this] { Dismiss(); };
}
}
