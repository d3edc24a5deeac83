#pragma once
#include "ui/HowToPlayBase.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
// Asks a new player whether he wants to be taught.
class FTUEQuestionController : public PresentableCanvas {
 public:
  std::function<void()> onSkipAction, onFinishAction;

 private:
  void FirstFrame() override;
  void Answer(std::function<void()>& action);
  Ref<Button> optInButton, optOutButton;
  FIELDS(PresentableCanvas, optInButton, optOutButton)
};

// The game in a few pictures.
class HowToPlaySlideContentController : public HowToPlayBase {
 public:
  std::string popupTypeName = "0";
  std::function<void()> onFinishAction;

 private:
  void FirstFrame() override;
  void NextSlideView();
  void SetSlideActive(bool active);
  void OnSkipTutorialPressed();
  std::vector<Ref<Object>> howtoPlaySlide, howToPlayPaginators;
  Ref<Button> nextButton, skipButton;
  std::string textForFinishTutorial = "Play";
  FIELDS(HowToPlayBase, howtoPlaySlide, howToPlayPaginators, nextButton, skipButton, textForFinishTutorial)
  size_t currentSlideIndex = 0;
};

// Their place in the queue of popups: the question when it is due, then the slides that go with the tutorial.
class HowToPlayDialogController : public IUIPopup {
 public:
  explicit HowToPlayDialogController(bool isAsked = false) : isAsked(isAsked) {}  // asked for: the slides alone
  ~HowToPlayDialogController() override { Wait.Complete(); }
  const WaitForDialogResult Wait;

  int GetPriority() const override { return 10; }
  void Initialize(IUIPopupManager& manager) override { manager.SetPopupWaitList(this); }
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override {
    if (dialog) dialog->Dismiss();
  }

 private:
  void ShowQuestion(const std::string& view);
  void ShowSlides(const std::string& view);
  void SkipFTUEQuestionButtonAction();
  void OptInButtonAction();
  void DialogClosed();
  void CloseDialog();
  const bool isAsked;
  Ref<PresentableCanvas> dialog;
};
}
