#pragma once
#include "engine/input.hpp"
#include "goals/ChallengesDialog.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// Buttons around the table. A scene may leave any of them out.
class HUD : public Component, public engine::BackTaker {
 public:
  bool MenuButtonIsActive() const { return menuButton && menuButton->Owner().ActiveSelf(); }
  void ShowMenu();
  void ShowMenuButton(bool show) { Set(menuButton, show); }
  void ShowGoldenHand(bool show) { Set(goldenHandButton, show); }
  void ForceActivateGoldenHand() { Press(goldenHandButton); }
  void ShowUndo(bool show) { Set(undoButton, show); }
  void ForceActivateUndo() { Press(undoButton); }
  void ShowMoveHint(bool show);
  void ShowOptionalHud(bool show) {
    if (optionalHUDContainer) optionalHUDContainer->SetActive(show);
  }
  void ToggleSound();
  void ShowChallenges() { ShowChallenges(ChallengesSource::MainMenuButton, {}); }
  void ShowChallenges(ChallengesSource source, std::function<void()> completionHandler);
  void ShowChallengesMainMenu();
  bool TakesBack() const override { return Owner().Active(); }
  void Back() override;

 private:
  static void Set(Ref<Tap>& button, bool show) {
    if (button) button->Owner().SetActive(show);
  }
  static void Press(Ref<Tap>& button) {
    if (button) button->clicked();
  }
  void Created() override;
  Ref<Tap> menuButton, goldenHandButton, undoButton, moveHintButton;
  Ref<Object> optionalHUDContainer;
  FIELDS(Component, Optional(menuButton), Optional(goldenHandButton), Optional(undoButton), Optional(moveHintButton),
         Optional(optionalHUDContainer), &HUD::ToggleSound, &HUD::ShowChallengesMainMenu)
};
}
