/*
 * Ends a view either at once or, if it has an enabled machine with a Leaving state, after that
 * state was started. Dismiss answers the completion handler before it destroys; Destroyed answers
 * one that is still there when the view ends otherwise.
 */
#include "ui/PresentableCanvas.hpp"

#include "app/NotificationManager.hpp"
#include "app/utils/Extensions.hpp"

namespace cribbage {
// Only the picture stays, for as long as it takes to close; nothing in it answers any more.
static void LeaveAnimated(Object& view, Machine& machine) {
  auto* group = view.Get<engine::Group>();
  if (group) group->blocks = false;
  (group ? *group : view.Add<engine::Group>()).closing = true;
  machine.Play("Leaving");
}

void PresentableSceneObject::DestroyAfterDismiss() {
  NotificationManager::RemoveObserver(this);
  if (!Alive()) return;
  auto* machine = Owner().Get<Machine>();
  if (!machine || !machine->ActiveAndEnabled() || !machine->Has("Leaving")) return Owner().Destroy();
  LeaveAnimated(Owner(), *machine);
  // Only the component goes here; its object stays to play Leaving.
  DestroyComponent();
}

void PresentableCanvas::Created() {
  if (!isMainCanvas) return;
  // The first view gets 101, the next 102.
  SetDrawingOrder(LayerOrderTracker::NextOrderInLayer());
  canvasGroup = Owner().Get<engine::Group>();
  if (!canvasGroup) canvasGroup = Owner().Add<engine::Group>();
}

void PresentableCanvas::SetDrawingOrder(int order) {
  if (!mainCanvas) mainCanvas = Owner().Get<Canvas>();
  if (mainCanvas) mainCanvas->order = order;
}

void PresentableCanvas::Destroyed() {
  Guarded("end of a view", [&] { Gone(); });
  EventExtensions::SafeInvoke(std::exchange(completionHandler, {}));
}
void PresentableCanvas::Dismiss() {
  // The member is emptied before the call, so a handler that dismisses again finds none.
  EventExtensions::SafeInvoke(std::exchange(completionHandler, {}));
  DestroyAfterDismiss();
}
}
