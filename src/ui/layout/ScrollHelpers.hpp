#pragma once
#include "engine/scroll.hpp"
#include "ui/Widgets.hpp"
#include "ui/layout/FlowLayout.hpp"

namespace cribbage {
// As wide as the gaps of its row ask for.
class ScrollContentResizer : public Component {
  void FirstFrame() override { Resize(); }
  void Enabled() override { Resize(); }
  void Resize();
};

// Where a scroll view stands when it appears.
class SetInitialScrollPosition : public Component {
 public:
  AlignmentType position = AlignmentType::TopLeft;
  FIELDS(Component, position)

 private:
  void FirstFrame() override { StartRoutine(SetAfterLayout()); }
  engine::Routine SetAfterLayout();
};

// A scroll view with a scroll bar whose handle keeps its size.
class UIScrollRectFix : public engine::Scroll {
 public:
  Ref<Object> verticalHandle;
  FIELDS(Scroll, Optional(verticalHandle))
  void Arrange(Vec size) override;
};

// Loads a scene in addition, a moment after it has appeared itself.
class LazyLoadObject : public Component {
 public:
  std::string sceneName;
  float fireDelay = 1;
  FIELDS(Component, sceneName, fireDelay)

 private:
  void FirstFrame() override { StartRoutine(LoadLater()); }
  engine::Routine LoadLater();
};
}
