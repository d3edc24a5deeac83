#pragma once
#include "ui/HowToPlayBase.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
// The game in a few pictures.
class HowToPlayDialogController : public HowToPlayBase {
 public:
  std::vector<Ref<Object>> howtoPlaySlide, howToPlayPaginators;
  Ref<Button> nextButton, skipButton;
  std::string textForFinishTutorial = "Play";
  FIELDS(HowToPlayBase, howtoPlaySlide, howToPlayPaginators, nextButton, skipButton, textForFinishTutorial)

 private:
  void FirstFrame() override;
  void NextSlideView();
  void SetSlideActive(bool active);
  void OnSkipTutorialPressed();
  size_t currentSlideIndex = 0;
};

// Its place in the queue of popups.
class HowToPlayPopup : public IUIPopup {
 public:
  int GetPriority() const override { return 10; }
  void Initialize(IUIPopupManager& manager) override { manager.SetPopupWaitList(this); }
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override;

 private:
  Ref<HowToPlayDialogController> dialog;
};
}
