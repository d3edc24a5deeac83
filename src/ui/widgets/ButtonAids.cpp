#include "ui/widgets/ButtonAids.hpp"

#include "app/AppController.hpp"
#include "app/SoundManager.hpp"

namespace cribbage {
REGISTER(DelayedOnClicked)
REGISTER(DisableButtonOnClick)
REGISTER(AndroidBackButton)
REGISTER(ButtonClickSound)

// A screen that closes before its first frame has no buttons any more.
static void WhenClicked(const Component& aid, std::function<void()> run) {
  if (auto* button = aid.Owner().Get<Tap>()) button->clicked.Add(aid, std::move(run));
}

void DelayedOnClicked::FirstFrame() {
  WhenClicked(*this, [this] {
    AppController::RunAfterDelay(delay, [self = Ref<DelayedOnClicked>(*this)] {
      if (self) self->m_OnClick();
    });
  });
}

void DisableButtonOnClick::FirstFrame() {
  WhenClicked(*this, [this] {
    Owner().Get<Tap>()->interactable = false;
    if (reEnableAfterSeconds > 0) StartRoutine(EnableLater());
  });
}
void DisableButtonOnClick::Enabled() {
  if (auto* button = Owner().Get<Tap>()) button->interactable = true;
}
engine::Routine DisableButtonOnClick::EnableLater() {
  co_await engine::Seconds(reEnableAfterSeconds);
  Enabled();
}

bool AndroidBackButton::TakesBack() const {
  const auto* button = Owner().Get<Tap>();
  return button && button->Answers();
}
void AndroidBackButton::Back() {
  if (!isSuspended) Owner().Get<Tap>()->Click();
}

void ButtonClickSound::FirstFrame() {
  Tap::anyClicked.Add(*this, [this](Tap& tap) {
    if (&tap.Owner() == &Owner()) SoundManager::PlaySound(identifier);
  });
}
}
