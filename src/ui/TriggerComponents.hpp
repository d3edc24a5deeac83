/*
 * Declares components that pair one event with one effect. Those that move a machine chosen by
 * name hold an AnimatorName, which is resolved from the component's own place in the object tree;
 * SetTriggerOnNotification instead uses the machine on its own object.
 */
#pragma once
#include "ui/Widgets.hpp"

// Small parts that move a state machine, or sound, when something happens.
namespace cribbage {
// The machine of the nearest object of that name, or without a name the nearest one above.
struct AnimatorName {
  std::string object;
  // Null if nothing matches or the matching object has no machine.
  Machine* Find(const Component& from) const;
  // Does nothing without a machine or with an empty trigger name, so callers need no checks.
  void Set(const Component& from, const std::string& triggerName) const;
};
// Takes any text; whether such an object exists shows only in Find.
std::string Read(const std::string& text, AnimatorName& name);

class ButtonAnimationTrigger : public Component {
 public:
  AnimatorName animator;
  std::string triggerName;
  float delay = 0;
  FIELDS(Component, animator, triggerName, delay)

 private:
  void FirstFrame() override;
  engine::Routine SetLater();
};

class ButtonAnimationSetBool : public Component {
 public:
  AnimatorName animator;
  std::string propertyName;
  // Written as it stands on each click; a second click doesn't flip it.
  bool value = false;
  FIELDS(Component, animator, propertyName, value)

 private:
  void FirstFrame() override;
};

class ButtonAnimationTriggerOnDisable : public Component {
 public:
  AnimatorName animator;
  std::string triggerName;
  float delay = 0;
  FIELDS(Component, animator, triggerName, delay)

 private:
  void Disabled() override;
};

class SetTriggerOnNotification : public Component {
 public:
  // Both are needed: if one is empty, a warning is logged and nothing is observed.
  std::string notificationName, triggerName;
  bool oneTimeOnly = false;
  FIELDS(Component, notificationName, triggerName, oneTimeOnly)

 private:
  void FirstFrame() override;
};

class TriggerAnimationOnNotification : public SetTriggerOnNotification {};

class TriggerDialogController : public Component {
 public:
  AnimatorName animator;
  std::string triggerName;
  FIELDS(Component, animator, triggerName, &TriggerDialogController::DialogDismissed)
  void DialogDismissed();
};

class PlayAnimationOnAwake : public Component {
 public:
  AnimatorName animator;
  std::string animationName;
  FIELDS(Component, animator, animationName)

 private:
  void FirstFrame() override;
};

class PlaySoundOnAnimation : public Component {
 public:
  std::string soundName;
  FIELDS(Component, soundName, &PlaySoundOnAnimation::PlaySoundOnTickerTik)
  void PlaySoundOnTickerTik();  // called by a clip
};
}
