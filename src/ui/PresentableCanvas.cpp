#include "ui/PresentableCanvas.hpp"

#include "app/NotificationManager.hpp"

namespace cribbage {
void PresentableSceneObject::DestroyAfterDismiss() {
  NotificationManager::RemoveObserver(this);
  if (Alive()) Owner().Destroy();
}

void PresentableCanvas::Created() {
  if (!isMainCanvas) return;
  if (!mainCanvas) mainCanvas = Owner().Get<engine::Canvas>();
  if (mainCanvas) mainCanvas->order = LayerOrderTracker::NextOrderInLayer();
  if (auto* parent = Owner().Parent()) Owner().MoveTo(parent->Children().size());
  canvasGroup = Owner().Get<engine::Group>();
  if (!canvasGroup) canvasGroup = Owner().Add<engine::Group>();
}

void PresentableCanvas::Dismiss() {
  if (const auto handler = std::exchange(completionHandler, {})) handler();
  DestroyAfterDismiss();
}
}
