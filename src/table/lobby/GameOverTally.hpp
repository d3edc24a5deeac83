#pragma once
#include "table/lobby/GameOverPanels.hpp"
#include "table/lobby/LevelSlider.hpp"

namespace cribbage {
// Counts the game's experience into the level, and offers to double it for a video.
class GameOverTally : public GameOverPart {
 public:
  enum class VideoAdResult { NotOffered, Accepted, Rejected, Failed };
  Ref<LevelSlider> levelSlider;
  Ref<Label> totalPointsLabel;
  std::vector<Ref<Label>> titles, points;  // result, skunk, events, club
  Ref<Button> rewardedVideoButton;
  Ref<Tap> fader;
  FIELDS(GameOverPart, levelSlider, totalPointsLabel, titles, points, rewardedVideoButton, fader,
         &GameOverTally::StartTotalPointCharge)
  void StartTotalPointCharge();
  void WatchVideoAd();
  void Dismiss();

 private:
  void Show(GameBoard& board) override;
  void ShowLines(const GameBoard& board);
  void Count(int64_t added);
  void OnLevelUp(std::function<void()> goOn);
  Ptr<GameBoard> gameBoard;
  GameOverStatistics earned;
  int64_t startingLevel = 0, total = 0;
  VideoAdResult videoAdResult = VideoAdResult::NotOffered;
  bool canDismiss = false;
};
}
