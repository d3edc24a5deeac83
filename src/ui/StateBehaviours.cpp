/*
 * Turns the entering or leaving of animation states into calls elsewhere: up the object tree to
 * the nearest dialog, view or canvas, out to NotificationManager, or to sounds and the main menu.
 * The behaviours that look upwards do nothing when no such parent is found. Those that dismiss or
 * destroy it also answer true to EndsScreen. The three made by MARKER add nothing to their base
 * but a registered name.
 */
#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/SoundManager.hpp"
#include "ui/DialogController.hpp"
#include "ui/PresentableCanvas.hpp"

// Attached to states of a template (`Closing plays close does DialogDismissed`), they tell the screen what its
// animation has reached.
namespace cribbage {
using engine::StateBehaviour;

// Reports as soon as its state begins, whereas DifficultyDismissAnimationBehavior makes the same
// call when its state is left.
class DialogDismissed : public StateBehaviour {
  bool EndsScreen() const override { return true; }
  void Entered(Machine&) override {
    if (auto* dialog = Owner().GetInParents<DialogController>()) dialog->DialogDismissed();
  }
};
REGISTER(DialogDismissed)

class DifficultyDismissAnimationBehavior : public StateBehaviour {
  bool EndsScreen() const override { return true; }
  void Left(Machine&) override {
    if (auto* dialog = Owner().GetInParents<DialogController>()) dialog->DialogDismissed();
  }
};
REGISTER(DifficultyDismissAnimationBehavior)

class DismissCanvasOnExitAnimationBehavior : public StateBehaviour {
  bool EndsScreen() const override { return true; }
  void Left(Machine&) override {
    // Dismiss is virtual: a PresentableCanvas found here answers its completion handler before it
    // goes.
    if (auto* view = Owner().GetInParents<PresentableSceneObject>()) view->Dismiss();
  }
};
REGISTER(DismissCanvasOnExitAnimationBehavior)

class UIAnimationPopupState : public StateBehaviour {
  bool EndsScreen() const override { return true; }
  void Left(Machine&) override {
    // The parent is looked up by its interface, so the dialog need not be a
    // PresentableSceneObject.
    if (auto* dialog = Owner().GetInParents<IPopupDialog>()) dialog->AnimatorDismiss();
  }
};
REGISTER(UIAnimationPopupState)

class DeleteCanvas : public StateBehaviour {
  bool EndsScreen() const override { return true; }
  void Entered(Machine&) override {
    // This destroys the canvas's object without calling Dismiss, so a completion handler on it is
    // left to PresentableCanvas::Destroyed.
    if (auto* canvas = Owner().GetInParents<Canvas>()) canvas->Owner().Destroy();
  }
};
REGISTER(DeleteCanvas)

class SidebarAnimationBehavior : public StateBehaviour {
  void Left(Machine&) override { NotificationManager::PostNotification(Notifications::SidebarAnimationEnded); }
};
REGISTER(SidebarAnimationBehavior)

class StoreNotificationOnExitAnimationBehaviour : public StateBehaviour {
  void Left(Machine&) override { NotificationManager::PostNotification(Notifications::StoreAnimationEnded); }
};
REGISTER(StoreNotificationOnExitAnimationBehaviour)

class WatchAdsChallengeBehavior : public StateBehaviour {
  void Entered(Machine&) override {
    NotificationManager::PostNotification(this, Notifications::WatchAdsButtonAnimationEnded);
  }
};
REGISTER(WatchAdsChallengeBehavior)

class PlaySoundOnEnterBehavior : public StateBehaviour {
  std::string soundName;
  FIELDS(StateBehaviour, soundName)
  void Entered(Machine&) override {
    // An empty name means a silent state.
    if (!soundName.empty()) SoundManager::PlaySound(soundName);
  }
};
REGISTER(PlaySoundOnEnterBehavior)
class PlaySoundOnEnter : public PlaySoundOnEnterBehavior {};
// A second name for the same behaviour, with the same field.
REGISTER(PlaySoundOnEnter)

class ExitChallengeMigratoinScene : public StateBehaviour {
  void Entered(Machine& machine) override {
    // The machine is switched off first, so it is already disabled when ShowMainMenu runs.
    machine.SetEnabled(false);
    AppController::ShowMainMenu();
  }
};
REGISTER(ExitChallengeMigratoinScene)

ENUMERATION(UIViewAnimationType, MoveIn, MoveOut)
// A mark of the screen designer; a wrong name is still an error.
class UIViewStateBehaviour : public StateBehaviour {
  std::string uiViewAnimationType;
  FIELDS(StateBehaviour, uiViewAnimationType)
  void Entered(Machine&) override { Check(); }
  void Left(Machine&) override { Check(); }
  // The parsed value is dropped; only the check against MoveIn and MoveOut counts. The name is
  // kept as text, so a wrong one shows up when the state is entered or left.
  void Check() const { Parse<UIViewAnimationType>(uiViewAnimationType); }
};
REGISTER(UIViewStateBehaviour)

#define MARKER(Name)                     \
  class Name : public StateBehaviour {}; \
  REGISTER(Name)
MARKER(FTUEChallengeChargingAnimationBehavior)
MARKER(MigrateChallengeBehavior)
MARKER(MigrateLeaguesBehavior)
#undef MARKER
}
