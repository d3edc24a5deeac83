#pragma once
#include "goals/ui/ChallengesDialog.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
// The dialog in the queue of popups: once a start, with something to collect, and after each game.
class ChallengesPopupController : public IUIPopup {
 public:
  explicit ChallengesPopupController(ChallengesSource source = ChallengesSource::MainMenu) : source(source) {}
  bool IsMainPriority() const override { return isMainPriority; }
  int GetPriority() const override { return 6; }
  void Initialize(IUIPopupManager& manager) override;
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override { ChallengesDialog::ForceClose(); }

 private:
  ChallengesSource source;
  bool isMainPriority = false;
};

// Opens it from the lobby.
class ChallengesButton : public Component {
  void FirstFrame() override;
};
}
