#pragma once
#include "ui/widgets/CoinRewardLabel.hpp"

// Small labels of the lobby and the reward screens.
namespace cribbage {
// The player's level, always up to date.
class LevelLabel : public Component {
 public:
  Ref<Label> levelLabel;
  std::string pattern = "Level {0}";
  FIELDS(Component, levelLabel, pattern)

 private:
  void FirstFrame() override;
  void Show();
};

ENUMERATION(MultiplierType, Coin, Exp, Medal)
// Shows the multiplier of the running event.
class MultiplierLabel : public Component {
 public:
  MultiplierType type = MultiplierType::Coin;
  Ref<Object> label2X, label3X, label4X, otherElements;
  FIELDS(Component, type, label2X, label3X, label4X, Optional(otherElements))

 private:
  void Enabled() override;
};

// Experience as a line of text; stands beside its label.
class TallyLabel : public Component {
 public:
  static constexpr auto PLUS_XP_TEXT_PATTERN = "+ {0} XP", TOTAL_XP_TEXT_PATTERN = "Total {0} XP",
                        CHOOSE_REWARD_TEXT_PATTERN = "Choose a reward:", CLAIM_REWARD_TEXT_PATTERN = "Claim the reward";
  int64_t Points() const { return m_points; }
  void SetPoints(int64_t points) { SetPointsText(TOTAL_XP_TEXT_PATTERN, points); }
  void SetPointsText(std::string_view pattern, int64_t points);

 private:
  int64_t m_points = 0;
};

// Experience that runs out of its label, as if it were poured into something else.
class PointAwardAnimation : public Component {
 public:
  float animationDuration = 2;
  Ref<Label> pointsAwardedLabel;
  std::string pointSound = "charge";
  FIELDS(Component, animationDuration, pointsAwardedLabel, pointSound)
  engine::Signal<PointAwardAnimation&> DidStart;
  void SetPointsAwarded(float points);

 private:
  void FirstFrame() override;
  engine::Routine CountDown();
  float m_pointsAwarded = 0;
};
}
