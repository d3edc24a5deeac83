#include "ui/Highlight.hpp"

#include "engine/tween.hpp"

namespace cribbage {
REGISTER(TutorialHand)

void Highlight::Raise(int layer, int order, bool takesTaps) {
  if (!raised) raised = Owner().Add<Canvas>();
  raised->overrides = true;
  raised->layer = layer;
  raised->order = order;
  if (takesTaps || passing) return;
  passing = Owner().Add<engine::Group>();
  passing->blocks = false;
}
void Highlight::Lower() {
  if (raised) raised->DestroyComponent();
  if (passing) passing->DestroyComponent();
  raised = nullptr;
  passing = nullptr;
}

void TutorialHand::Frame() {
  if (!target || isHided) return;
  Owner().alpha = target->Active() ? 1 : 0;
  auto bounds = target->Bounds();
  if (fromBelow) bounds.x += bounds.w - bounds.h, bounds.w = bounds.h, Owner().turn = 90, Owner().scale = .7f;
  Owner().SetSize({bounds.w, bounds.h});
  Owner().SetPosition(bounds.Center());
}
void TutorialHand::Hide() {
  if (std::exchange(isHided, true)) return;
  target = nullptr;
  Owner().Get<Machine>()->Play("Hide");
  engine::Pause(.5).Then([self = Ref(this)] {
    if (self) self->Owner().Destroy();
  });
}
}
