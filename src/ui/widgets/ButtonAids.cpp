#include "ui/widgets/ButtonAids.hpp"

#include "app/AppController.hpp"
#include "app/SoundManager.hpp"
#include "progression/LeagueManager.hpp"

namespace cribbage {
REGISTER(DelayedOnClicked)
REGISTER(DisableButtonOnClick)
REGISTER(AndroidBackButton)
REGISTER(ButtonClickSound)

void DelayedOnClicked::FirstFrame() {
  Owner().Get<Tap>()->clicked.Add(*this, [this] {
    AppController::RunAfterDelay(delay, [self = Ref<DelayedOnClicked>(*this)] {
      if (self) self->m_OnClick();
    });
  });
}

void DisableButtonOnClick::FirstFrame() {
  Owner().Get<Tap>()->clicked.Add(*this, [this] {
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
  if (!LeagueManager::isMedalGranting) Owner().Get<Tap>()->Click();
}

void ButtonClickSound::FirstFrame() {
  Owner().Get<Tap>()->clicked.Add(*this, [this] { SoundManager::PlaySound(identifier); });
}
}
