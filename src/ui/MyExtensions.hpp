#pragma once
#include "base/log.hpp"
#include "engine/scroll.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
namespace GameExtensions {
struct MyExtensions {
  template <class List, class F>
  static List& Each(List& sequence, F action) {
    for (auto& element : sequence) action(element);
    return sequence;
  }
  template <class List, class F>
  static void ForEach(List& list, F action) {  // those that the action appends are visited too
    for (size_t i = 0; i < std::size(list); ++i) action(list[i]);
  }
  template <class T>
  static T* FindFirstChildComponent(const Object& node) {
    return node.GetInChildren<T>(true);
  }

  // Places across the content of a scroll view, from its left edge.
  static float HorizontalOffsetForCenter(const engine::Scroll& scroll, float x);
  static void SetHorizontalOffset(engine::Scroll& scroll, float x);
  static void CenterOnHorizontalPosition(engine::Scroll& scroll, float x);
  static void CenterOnChild(engine::Scroll& scroll, const Object& child);

  static Vec LocalCenter(const Object& rectangle);                         // in its parent, from there its pivot
  static Vec switchToRectTransform(const Object& from, const Object& to);  // the `pos` that puts `to` over `from`
};
}

struct AnimatorExtensions {
  static void ResetAndSetTrigger(Machine& machine, std::string_view trigger) {
    machine.Reset(trigger);
    machine.Set(trigger);
  }
};
struct ButtonExtensions {
  static void TrySetInteractable(const Ref<Button>& button, bool value) {
    Guarded("button", [&] { button->interactable = value; });
  }
};
}
