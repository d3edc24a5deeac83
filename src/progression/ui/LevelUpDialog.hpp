#pragma once
#include "ui/DialogPopup.hpp"
#include "ui/MomentDialog.hpp"

namespace cribbage {
class GameBoard;
ENUMERATION(VideoAdResult, NotOffered, Accepted, Rejected, Failed)

// A new level with its coins, and more of them for a video.
class LevelUpDialog : public MomentDialog {
 public:
  static inline bool LevelUpDialogActive = false;
  // The board is the game that brought the level, if one did.
  static LevelUpDialog& Show(int64_t level, const GameBoard* gameBoard, std::function<void()> completionHandler);

  int64_t level = 2;
  Ref<Label> levelLabel, coinReward;
  Ref<Button> watchVideoButton;
  FIELDS(MomentDialog, levelLabel, coinReward, watchVideoButton)

 protected:
  void FirstFrame() override;
  void Gone() override;

 private:
  void WatchAd();
  VideoAdResult videoAdResult = VideoAdResult::NotOffered;
  bool forGame = false;
};

// In the lobby: a level that was reached elsewhere.
class LevelUpPopup : public DialogPopup {
 public:
  int GetPriority() const override { return 5; }

 private:
  bool IsDue() override;
  PresentableCanvas* Open() override;
};
}
