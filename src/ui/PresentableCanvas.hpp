#pragma once
#include <functional>

#include "ui/PresentableSceneObject.hpp"

namespace cribbage {
// Orders only grow, so that the view opened last is drawn on top.
struct LayerOrderTracker {
  static int NextOrderInLayer() { return ++lastOrderInLayer; }
  static inline int lastOrderInLayer = 100;
};

// A view with a canvas of its own. It keeps the back key from what lies below; its buttons may take it.
class PresentableCanvas : public PresentableSceneObject, public engine::BackTaker {
 public:
  std::function<void()> completionHandler;  // run once, when it is dismissed or its scene ends
  void Dismiss() override;
  void Back() override {}

 protected:
  Ref<Canvas> mainCanvas;          // else the one of the view's root
  Ref<engine::Group> canvasGroup;  // fades and blocks the whole view
  bool isMainCanvas = true;        // a nested one keeps the order of its template
  FIELDS(PresentableSceneObject, Optional(mainCanvas), isMainCanvas)
  void Created() override;
  void SetDrawingOrder(int order);
  virtual void Gone() {}  // whatever ended it: the place to answer those who still wait

 private:
  void Destroyed() final;
};

// Closed by its own animation: CloseDialog starts it, and its end calls AnimatorDismiss.
class IPopupDialog {
 public:
  virtual ~IPopupDialog() = default;
  virtual void CloseDialog() = 0;
  virtual void AnimatorDismiss() = 0;
};
}
