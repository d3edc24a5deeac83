#include "table/lobby/RewardLabels.hpp"

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "engine/sound.hpp"
#include "engine/time.hpp"
#include "offers/SinglePlayerEventsManager.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
REGISTER(LevelLabel)
REGISTER(MultiplierLabel)
REGISTER(TallyLabel)
REGISTER(PointAwardAnimation)

void LevelLabel::FirstFrame() {
  Show();
  for (auto changed : {LevelManager::LevelUpdatedNotificaton, AppController::PlayerChangedNotification})
    NotificationManager::AddObserver(this, changed, &LevelLabel::Show);
}
void LevelLabel::Show() { levelLabel->text = FormatText(pattern, {LevelManager::level()}); }

void MultiplierLabel::Enabled() {
  using Events = SinglePlayerEventsManager;
  const int multiplier = type == MultiplierType::Coin  ? Events::CoinMultiplier()
                         : type == MultiplierType::Exp ? Events::ExpMultiplier()
                                                       : Events::MedalMultiplier();
  int number = 2;
  for (auto* label : {&label2X, &label3X, &label4X}) (*label)->SetActive(multiplier == number++);
  if (otherElements) otherElements->SetActive(multiplier > 1);
}

void TallyLabel::SetPointsText(std::string_view pattern, int64_t points) {
  m_points = points;
  Owner().Get<Label>()->text = FormatText(pattern.empty() ? TOTAL_XP_TEXT_PATTERN : pattern, {points});
}

void PointAwardAnimation::SetPointsAwarded(float points) {
  m_pointsAwarded = points;
  pointsAwardedLabel->text = FormatText(TallyLabel::PLUS_XP_TEXT_PATTERN, {std::lround(points)});
}
void PointAwardAnimation::FirstFrame() {
  SetPointsAwarded(m_pointsAwarded);
  std::exchange(DidStart, {})(*this);
  StartRoutine(CountDown());
}
engine::Routine PointAwardAnimation::CountDown() {
  const engine::LoopedSound sound(pointSound);
  for (const float rate = m_pointsAwarded / animationDuration; m_pointsAwarded > 0;) {
    co_await engine::NextFrame();
    SetPointsAwarded(std::max(0.f, m_pointsAwarded - rate * float(engine::TheClock().Delta())));
  }
}
}
