#pragma once
#include "goals/ui/ChallengesController.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {

// The player's tasks, and the medals that they bring. After the very first game it is the handing over of the first.
class ChallengesDialog : public PresentableCanvas {
 public:
  using Handler = std::function<void()>;
  static inline int displayCount = 0;  // in this run of the game
  static void Show(ChallengesSource source, Handler completionHandler);
  static void ShowFTUE(ChallengesSource source, Handler completionHandler);
  static ChallengesDialog* SharedDialog() { return sharedDialog.Get(); }  // null: none is open
  static bool HasBeenDisplayed() { return displayCount > 0; }
  static bool IsGameOver();  // we come from a game that has just ended
  static bool IsFirstTimeGameOver();
  static bool ShouldShow();
  static void ForceClose();
  static void ForceDismiss(Handler handler);  // which runs once it is closed

  void Dismiss() override;
  bool CanDismiss() const { return canDismiss; }
  void SetCanDismiss(bool allowed);
  void LevelUp(double delay, Handler handler);  // to the league whose medals are there; nobody leaves before
  void ShowNameOnBoarding();

  Ref<ChallengesController> challengesController;
  Ref<Button> closeButton, collect, play;
  FIELDS(PresentableCanvas, challengesController, Optional(closeButton), Optional(collect), Optional(play), promote,
         promoted, &ChallengesDialog::CollectFirst, &ChallengesDialog::Dismiss)

 protected:
  void Created() override;
  void FirstFrame() override;
  void Destroyed() override;

 private:
  static void Open(GeneralUIAssetId view, ChallengesSource source, Handler completionHandler);
  void CheckForShowOnBoarding();
  void CollectFirst();
  engine::Routine RankUp(double delay, Handler handler);
  static inline Ref<ChallengesDialog> sharedDialog;
  Trigger promote, promoted;
  bool canDismiss = true, mustClose = false, onBoardingState = false;
};
}
