#include "ui/PresentableCanvas.hpp"

#include "app/NotificationManager.hpp"
#include "app/utils/Extensions.hpp"

namespace cribbage {
void PresentableSceneObject::DestroyAfterDismiss() {
  NotificationManager::RemoveObserver(this);
  if (Alive()) Owner().Destroy();
}

void PresentableCanvas::Created() {
  if (!isMainCanvas) return;
  SetDrawingOrder(LayerOrderTracker::NextOrderInLayer());
  canvasGroup = Owner().Get<engine::Group>();
  if (!canvasGroup) canvasGroup = Owner().Add<engine::Group>();
}

void PresentableCanvas::SetDrawingOrder(int order) {
  if (!mainCanvas) mainCanvas = Owner().Get<Canvas>();
  if (mainCanvas) mainCanvas->order = order;
}

void PresentableCanvas::Dismiss() {
  EventExtensions::SafeInvoke(std::exchange(completionHandler, {}));
  DestroyAfterDismiss();
}
}
