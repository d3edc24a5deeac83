#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
class Highlight;
class PlayerProfileDialog;
class TutorialHand;
ENUMERATION(AchieveFTUEType, AchieveClime, ProfileItemTaked)

class ProfileHintItem : public Component {
 public:
  void SetupHint(const std::string& hintText) { hintTextLabel->text = hintText; }
  void Close();

 private:
  Ref<Label> hintTextLabel;
  Trigger dismiss{"trig-dissmis"};
  FIELDS(Component, hintTextLabel, dismiss)
};

// The landlord explains the profile in two steps, once for an account: where a prize waits, or where a new picture for
// the portrait is put on. He shows, but holds nobody back: whatever leads elsewhere ends it.
class ProfileFTUEController : public PresentableCanvas {
 public:
  static void ShowAchievementFTUEPopup(AchieveFTUEType achieveFTUEType);  // when it is due
  static void Start(PlayerProfileDialog& dialog, AchieveFTUEType achieveFTUEType);
  bool TakesBack() const override { return false; }

  Ref<Object> hintObjectPanel;
  FIELDS(PresentableCanvas, hintObjectPanel)

 protected:
  void Frame() override;
  void Gone() override { EndStep(); }

 private:
  void ShowStep();
  void EndStep();
  void FinishStep();

  AchieveFTUEType achieveFTUEType{};
  size_t curentTutorialStep = 0;
  Ref<PlayerProfileDialog> dialog;
  Ref<ProfileHintItem> profileHintItem;
  Ref<TutorialHand> currentHand;
  Ref<Highlight> highlight;
  int lastView = 0;
};
}
