#pragma once
#include "ads/AdManager.hpp"
#include "engine/sound.hpp"
#include "progression/ui/LevelUpDialog.hpp"
#include "table/lobby/GameOverPanels.hpp"
#include "table/lobby/LevelSlider.hpp"
#include "table/lobby/RewardLabels.hpp"

namespace cribbage {
// One source of experience; gone when it gave none.
class TallyLine : public Component {
 public:
  Ref<Label> title, points;
  Ref<Picture> icon;
  FIELDS(Component, title, points, icon)
  void Show(std::string_view name, int64_t xp);
};

// Counts the game's experience into the level, and offers to double it for a video.
class GameOverTally : public GameOverPart {
 public:
  Ref<LevelSlider> levelSlider;
  Ref<TallyLabel> totalPointsLabel;
  Ref<TallyLine> game, skunk, xpBonus, lumoraBonus;
  Ref<Button> rewardedVideoButton, faderTextObject;
  Ref<Tap> faderButton;  // the whole step
  Ref<Object> _subsriptionPromo, _sceneObjectToDeactivateInSubscription;
  std::string chargingSoundLoop = "charge";
  FIELDS(GameOverPart, levelSlider, totalPointsLabel, game, skunk, xpBonus, lumoraBonus, rewardedVideoButton,
         faderTextObject, faderButton, _subsriptionPromo, Optional(_sceneObjectToDeactivateInSubscription),
         chargingSoundLoop)
  void StartTotalPointCharge();
  void StartBonusPointCharge();
  void StartDoublePointCharge(int64_t pointsToAdd);
  virtual void WatchVideoAd();
  virtual void Tapped() { Dismiss(); }
  void Dismiss();  // hurries until everything is counted

 protected:
  void Show(GameBoard& board) override;
  bool CanOfferVideo() const;
  bool IsFirstGame() const;
  void Count(int64_t experience);
  void Charge(int64_t experience, std::function<void(float done)> show);
  GameOverStatistics earned;
  VideoAdResult videoAdResult = VideoAdResult::NotOffered;

 private:
  void ShowClub();
  void OnLevelUp(std::function<void()> goOn);
  Ptr<GameBoard> gameBoard;
  int64_t startingLevel = 0, total = 0;
  bool canDismiss = false;
  std::unique_ptr<engine::LoopedSound> charging;
};
}
