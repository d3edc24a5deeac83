/*
 * Connects clicks, notifications, disabling and first frames to a state machine. Most parts
 * subscribe in FirstFrame and look their machine up anew through AnimatorName when the event
 * comes, so a missing machine means that nothing happens.
 */
#include "ui/TriggerComponents.hpp"

#include "app/NotificationManager.hpp"
#include "app/SoundManager.hpp"

namespace cribbage {
REGISTER(ButtonAnimationTrigger)
REGISTER(ButtonAnimationSetBool)
REGISTER(ButtonAnimationTriggerOnDisable)
REGISTER(SetTriggerOnNotification)
REGISTER(TriggerAnimationOnNotification)
REGISTER(TriggerDialogController)
REGISTER(PlayAnimationOnAwake)
REGISTER(PlaySoundOnAnimation)

std::string Read(const std::string& text, AnimatorName& name) {
  name.object = text;
  return {};
}
// With a name, each step upwards tests the ancestor itself and then asks its Find, so the closest
// match wins. The first match ends the search: if it has no Machine, the result is null, even if
// another object of that name has one.
Machine* AnimatorName::Find(const Component& from) const {
  if (object.empty()) return from.Owner().GetInParents<Machine>();
  for (Object* above = &from.Owner(); above; above = above->Parent())
    if (auto* named = above->name == object ? above : above->Find(object)) return named->Get<Machine>();
  return nullptr;
}
void AnimatorName::Set(const Component& from, const std::string& triggerName) const {
  if (auto* machine = Find(from); machine && !triggerName.empty()) machine->Set(triggerName);
}

static void OnClick(Component& part, std::function<void()> run) {
  if (auto* button = part.Owner().Get<Tap>()) button->clicked.Add(part, std::move(run));
}

void ButtonAnimationTrigger::FirstFrame() {
  // A delay of 0 sets the trigger within the click itself. Other values start a routine, in which
  // a negative delay skips the wait.
  OnClick(*this, [this] { delay == 0 ? animator.Set(*this, triggerName) : (void)StartRoutine(SetLater()); });
}
engine::Routine ButtonAnimationTrigger::SetLater() {
  if (delay > 0) co_await engine::Seconds(delay);
  animator.Set(*this, triggerName);
}

void ButtonAnimationSetBool::FirstFrame() {
  OnClick(*this, [this] {
    if (auto* machine = animator.Find(*this)) machine->Set(propertyName, value);
  });
}

void ButtonAnimationTriggerOnDisable::Disabled() { animator.Set(*this, triggerName); }

void SetTriggerOnNotification::FirstFrame() {
  if (notificationName.empty()) return LogWarning("Missing notification name");
  if (triggerName.empty()) return LogWarning("Missing trigger name, will not respond to '{}'", notificationName);
  NotificationManager::AddObserver(this, NotificationName(notificationName), [this] {
    if (auto* machine = Owner().Get<Machine>()) machine->Set(triggerName);
    // The first notification uses this up, even if no machine was there to take the trigger.
    if (oneTimeOnly) NotificationManager::RemoveObserver(this);
  });
}

void TriggerDialogController::DialogDismissed() { animator.Set(*this, triggerName); }

void PlayAnimationOnAwake::FirstFrame() {
  if (auto* machine = animator.Find(*this)) machine->Play(animationName);
}

void PlaySoundOnAnimation::PlaySoundOnTickerTik() { SoundManager::PlaySound(soundName); }
}
