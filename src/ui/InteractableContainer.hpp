#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
ENUMERATION(InteractionState, Ready, TapStart, DraggableStart, Dragging)

// Turns presses into taps, double taps and drags for those who derive from it. Locations are in its own object.
class InteractableContainer : public Component {
 public:
  using Event = engine::PointerEvent;
  bool Solid() const override { return true; }
  bool Pointer(const Event& event) final;
  Vec PointerPosition(const Event& event) const { return Owner().ToLocal(event.at); }
  InteractionState State() const { return _interactionState; }

 protected:
  virtual void OnSingleTap(Vec, const Event&) {}
  virtual void OnDoubleTap(Vec, const Event&) {}
  virtual bool CanStartDrag(Vec, const Event&) { return false; }
  virtual bool ShouldDelaySingleTaps() { return true; }
  virtual void OnDragStart(Vec, const Event&) {}
  virtual void OnDragMoved(Vec, const Event&) {}
  virtual void OnDragEnded(Vec, const Event&) {}
  virtual void OnDragCancelled() {}

 private:
  void OnPointerDown(const Event& event);
  void OnPointerUp(const Event& event);
  bool OnBeginDrag(const Event& event);
  void OnDrag(const Event& event);
  void OnEndDrag(const Event& event);

  InteractionState _interactionState = InteractionState::Ready;
  Vec _interactionStartLocation, _interactionPreviousLocation;
};
}
