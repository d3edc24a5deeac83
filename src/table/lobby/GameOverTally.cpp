#include "table/lobby/GameOverTally.hpp"

#include "ads/AdManager.hpp"
#include "analytics/AnalyticsManager.hpp"
#include "app/SoundManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "engine/time.hpp"
#include "progression/LevelManager.hpp"
#include "progression/LevelUpDialog.hpp"

namespace cribbage {
REGISTER(GameOverTally)

void GameOverTally::Show(GameBoard& board) {
  gameBoard = &board;
  if (board.Statistics()) earned = *board.Statistics();
  startingLevel = earned.previousLevel;
  ShowLines(board);
  levelSlider->SetSliderData(earned);
  levelSlider->onLevelUp = [this](auto goOn) { OnLevelUp(std::move(goOn)); };
  levelSlider->onAddPointsFinished = [this] {
    canDismiss = true;
    engine::TheClock().SetScale(1);
  };
  const bool offers =
      !dynamic_cast<FirstGameBoard*>(&board) && AdManager::HasIncentivizedAd(RewardedAdLocation::OFFER_XP_BONUS);
  if (offers) videoAdResult = VideoAdResult::Rejected;
  rewardedVideoButton->Owner().SetActive(offers);
  rewardedVideoButton->clicked = [this] { WatchVideoAd(); };
  fader->clicked = [this] { Dismiss(); };
}

void GameOverTally::ShowLines(const GameBoard& board) {
  const struct {
    const char* title;
    int64_t xp;
  } lines[] = {{board.iWon() ? "Win" : "Lose", earned.xp},
               {board.IsDoubleSkunk() ? "Double Skunk" : "Skunk", earned.skunkBonus},
               {"Bonus", earned.xpBonus},
               {"Club", earned.lumoraBonus}};
  for (size_t i = 0; i < titles.size() && i < std::size(lines); ++i) {
    titles[i]->text = lines[i].title;
    points.at(i)->text = FormatText("{0} xp", {lines[i].xp});
    titles[i]->Owner().SetActive(i == 0 || lines[i].xp > 0);
    points[i]->Owner().SetActive(i == 0 || lines[i].xp > 0);
  }
  totalPointsLabel->text = "Total 0 XP";
}

void GameOverTally::StartTotalPointCharge() { Count(earned.totalXp()); }
void GameOverTally::Count(int64_t added) {
  constexpr double kSeconds = 1.5;
  const int64_t before = std::exchange(total, total + added);
  levelSlider->AddPoints(added, kSeconds, [this, before, added](float done) {
    totalPointsLabel->text = FormatText("Total {0} XP", {before + int64_t(double(added) * double(done))});
  });
}

void GameOverTally::OnLevelUp(std::function<void()> goOn) {
  engine::TheClock().SetScale(1);
  LevelUpDialog::Show(++startingLevel, *gameBoard, std::move(goOn));
}

// The experience belongs to the player at once; only the bar waits its turn.
void GameOverTally::WatchVideoAd() {
  rewardedVideoButton->interactable = false;
  AdManager::ShowIncentivizedAd(RewardedAdLocation::OFFER_XP_BONUS, [self = Ref(*this)](bool watched, int) {
    if (!self) return;
    self->videoAdResult = watched ? VideoAdResult::Accepted : VideoAdResult::Failed;
    self->rewardedVideoButton->interactable = !watched;
    if (!watched) return;
    self->rewardedVideoButton->Owner().SetActive(false);
    LevelManager::AddExperience(self->earned.totalXp());
    self->Count(self->earned.totalXp());
  });
}

void GameOverTally::Dismiss() {
  constexpr double kHurry = 10;
  if (!canDismiss) return engine::TheClock().SetScale(kHurry);
  static constexpr const char* names[] = {"NotOffered", "Accepted", "Rejected", "Failed"};
  if (videoAdResult != VideoAdResult::NotOffered) AnalyticsManager::CVA_DoubleXP_Offered(names[int(videoAdResult)]);
  if (auto* animator = Owner().GetInParents<Machine>()) animator->Set("Trig-Dismiss");
}
}
