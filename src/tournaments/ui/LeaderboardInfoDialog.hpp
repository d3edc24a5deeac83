#pragma once
#include "ui/PresentableCanvas.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
// Tells a player who hasn't joined of the tournament, and leads him to a game.
class LeaderboardInfoDialog : public PresentableCanvas, public IPopupDialog {
 public:
  enum class LeaderboardInfoType { Intro, Announce, Condition };
  static LeaderboardInfoDialog* Show(LeaderboardInfoType type, std::function<void()> callback);
  static bool IsShown() { return main && main->isPopupActive; }
  void CloseDialog() override;
  void AnimatorDismiss() override { Dismiss(); }

  Ref<Label> descriptionText;
  Ref<Object> dismissTextObject;
  Ref<CountdownTimer> countdownTimer;
  Ref<Button> playButton, closeButton;
  FIELDS(PresentableCanvas, descriptionText, dismissTextObject, countdownTimer, playButton, closeButton, turn)

 protected:
  void Created() override;
  void FirstFrame() override;
  void Sample() override { SetDialogData(LeaderboardInfoType::Condition); }

 private:
  void SetDialogData(LeaderboardInfoType type);
  std::string TextFor(LeaderboardInfoType type) const;
  void UpdatePopupState();
  void PlayButtonPress();
  static inline Ref<LeaderboardInfoDialog> main;
  Trigger turn{"trig-show"};  // the card turns over
  bool isPopupActive = false;
};

// Explains the tournament in three pictures.
class HTPLeaderbordDialog : public PresentableCanvas, public IPopupDialog {
 public:
  static HTPLeaderbordDialog* Show(std::function<void()> callback, bool fromTable = false);
  void CloseDialog() override;
  void AnimatorDismiss() override { Dismiss(); }
  Ref<Button> closeButton;
  FIELDS(PresentableCanvas, closeButton)

 protected:
  void FirstFrame() override;
};

// The first word of the tournament that a player hears at all; the next dialog waits for it.
void CelebrateFirstTournament(PresentableCanvas& next);
}
