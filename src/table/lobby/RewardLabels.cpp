#include "table/lobby/RewardLabels.hpp"

#include "app/NotificationManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "offers/SinglePlayerEventsManager.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
REGISTER(LevelLabel)
REGISTER(CoinRewardLabel)
REGISTER(MultiplierLabel)

void LevelLabel::FirstFrame() {
  Show();
  NotificationManager::AddObserver(this, LevelManager::LevelUpdatedNotificaton, &LevelLabel::Show);
}
void LevelLabel::Show() { levelLabel->text = FormatText(pattern, {LevelManager::level()}); }

void MultiplierLabel::Enabled() {
  const int multiplier = SinglePlayerEventsManager::ExpMultiplier();
  int number = 2;
  for (auto* label : {&label2X, &label3X, &label4X}) (*label)->SetActive(multiplier == number++);
  if (otherElements) otherElements->SetActive(multiplier > 1);
}
}
