#pragma once
#include "ui/Widgets.hpp"

// Parts that stand beside a button on its object.
namespace cribbage {
// A second list of actions that runs a while after the click.
class DelayedOnClicked : public Component {
 public:
  float delay = 1;
  engine::Signal<> m_OnClick;
  FIELDS(Component, delay)

 private:
  void FirstFrame() override;
};

// One click, then nothing until it is shown again, or for some seconds.
class DisableButtonOnClick : public Component {
 public:
  float reEnableAfterSeconds = 0;
  FIELDS(Component, reEnableAfterSeconds)

 private:
  void FirstFrame() override;
  void Enabled() override;
  engine::Routine EnableLater();
};

// The back key clicks the button, unless a medal is just being granted.
class AndroidBackButton : public Component, public engine::BackTaker {
 public:
  static inline bool isSuspended = false;
  bool TakesBack() const override;
  void Back() override;
};

class ButtonClickSound : public Component {
 public:
  std::string identifier = "button_click";
  FIELDS(Component, identifier)

 private:
  void FirstFrame() override;
};
}
