#include "table/lobby/ABGameOverTally.hpp"

#include "ads/WatchVideo.hpp"
#include "app/utils/TextFormat.hpp"
#include "cloud/variables/Experiments.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
REGISTER(ABGameOverTally)

static bool FlowHolds(std::string_view name) {
  return VariableManager::Text(Variable::DoubleXPFlow).find(name) != std::string::npos;
}

void ABGameOverTally::Show(GameBoard& board) {
  GameOverTally::Show(board);
  isChoice = !FlowHolds("011A");
  x2Image->SetActive(false);
  rewardBTestPanel->SetActive(isChoice);
  faderTextObject->Owner().SetActive(!isChoice);
  faderButton->interactable = !isChoice;
  standartButton->clicked = [this] { Tapped(); };
  rewardBTestX2Button->clicked = [this] { WatchVideoAd(); };
  if (isChoice) return OfferChoice();
  totalPointsLabel->SetPoints(earned.totalXp());
  if (auto* animator = faderTextObject->Owner().Get<Machine>(); animator && IsFirstGame())
    animator->Play("UXDelayIdle");
}

void ABGameOverTally::OfferChoice() {
  const int64_t xp = earned.totalXp();
  rewardedVideoButton->Owner().SetActive(false);
  rewardBTestX2Button->Owner().SetActive(CanOfferVideo());
  levelSlider->Owner().alpha = 0;
  totalPointsLabel->SetPointsText(
      CanOfferVideo() ? TallyLabel::CHOOSE_REWARD_TEXT_PATTERN : TallyLabel::CLAIM_REWARD_TEXT_PATTERN, xp);
  standartButton->SetText(FormatText("{0} XP", {xp}));
  rewardBTestX2Button->SetText(FormatText("<i-video> {0} XP", {2 * xp}));
}

// Also the first game's reward is counted before the step can be left.
void ABGameOverTally::Tapped() { pointCharged ? Dismiss() : StartPointCharge(false); }
void ABGameOverTally::StartAtOnce() {
  if (IsFirstGame() && !isChoice) StartPointCharge(false);
}

void ABGameOverTally::StartPointCharge(bool doubleXP) {
  if (std::exchange(pointCharged, true)) return;
  for (auto* object : {&rewardedVideoButton->Owner(), rewardBTestPanel.Get()}) object->SetActive(false);
  faderTextObject->Owner().SetActive(true);
  faderButton->interactable = true;
  const int64_t points = earned.totalXp() * (doubleXP ? 2 : 1);
  totalPointsLabel->SetPointsText(TallyLabel::PLUS_XP_TEXT_PATTERN, points);
  levelSlider->Owner().alpha = 1;
  Charge(points, [](float) {});
}

void ABGameOverTally::WatchVideoAd() {
  constexpr auto location = RewardedAdLocation::OFFER_XP_BONUS;
  if (std::exchange(isWatching, true)) return;  // two quick taps earn once
  const auto xp = earned.totalXp();
  WatchVideo(location, {.earned = [xp] { LevelManager::AddExperience(xp); },
                        .shown = OnlyWhile(*this, [this, xp](bool watched) {
                          isWatching = watched;
                          videoAdResult = watched ? VideoAdResult::Accepted : VideoAdResult::Failed;
                          if (!watched) return AdManager::LoadRewardedVideo(location);
                          pointCharged ? Count(xp) : StartPointCharge(true);
                          x2Image->SetActive(true);
                        })});
}

class ABGameOverTallyPointsBehavior : public engine::StateBehaviour {
  void Left(Machine&) override { Owner().GetInParents<ABGameOverTally>()->StartAtOnce(); }
};
REGISTER(ABGameOverTallyPointsBehavior)
}
