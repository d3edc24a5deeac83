#include "ui/InteractableContainer.hpp"

#include "base/log.hpp"

namespace cribbage {
using enum InteractionState;

bool InteractableContainer::Pointer(const Event& event) {
  switch (event.kind) {
    case Event::Down: return OnPointerDown(event), true;
    case Event::Up: return OnPointerUp(event), true;
    case Event::BeginDrag: return OnBeginDrag(event);
    case Event::Drag: return OnDrag(event), true;
    case Event::EndDrag: return OnEndDrag(event), true;
    default: return false;
  }
}

void InteractableContainer::OnPointerDown(const Event& event) {
  LogDebug("OnPointerDown: {}", Name(_interactionState));
  _interactionStartLocation = PointerPosition(event);
  _interactionState = CanStartDrag(_interactionStartLocation, event) ? DraggableStart : TapStart;
}

bool InteractableContainer::OnBeginDrag(const Event& event) {
  if (_interactionState != DraggableStart) return false;  // whatever lies around it may scroll
  _interactionState = Dragging;
  _interactionPreviousLocation = _interactionStartLocation;
  OnDragStart(_interactionStartLocation, event);
  return true;
}

void InteractableContainer::OnDrag(const Event& event) {
  if (_interactionState != Dragging) return;
  const Vec location = PointerPosition(event);
  OnDragMoved(location - _interactionPreviousLocation, event);
  _interactionPreviousLocation = location;
}

void InteractableContainer::OnPointerUp(const Event& event) {
  LogDebug("OnPointerUp: {}", Name(_interactionState));
  const Ref<InteractableContainer> self(*this);
  if (_interactionState == TapStart || _interactionState == DraggableStart) {
    if (event.clicks == 2) OnDoubleTap(PointerPosition(event), event);
    if (event.clicks == 1) OnSingleTap(PointerPosition(event), event);
  }
  if (self && _interactionState != Dragging) _interactionState = Ready;
}

// It stays in this state until the next press.
void InteractableContainer::OnEndDrag(const Event& event) {
  LogDebug("OnEndDrag: {}", Name(_interactionState));
  if (_interactionState == Dragging) OnDragEnded(PointerPosition(event), event);
}
}
