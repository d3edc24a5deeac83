#include "ui/layout/ScrollHelpers.hpp"

#include "engine/world.hpp"

namespace cribbage {
REGISTER(ScrollContentResizer)
REGISTER(SetInitialScrollPosition)
REGISTER(UIScrollRectFix)
REGISTER(LazyLoadObject)

void ScrollContentResizer::Resize() {
  const auto* row = Owner().Get<engine::Row>();
  if (!row) return;
  const auto& all = Owner().Children();
  const auto shown = std::count_if(all.begin(), all.end(), [](auto& child) { return child->ActiveSelf(); });
  Owner().SetSize({row->spacing * float(shown) + row->padding[0] + row->padding[2], Owner().Size().y});
}

engine::Routine SetInitialScrollPosition::SetAfterLayout() {
  co_await engine::NextFrame();
  if (auto* scroll = Owner().Get<engine::Scroll>(); scroll && IsMember(position))
    scroll->SetPart({float(int(position) % 3) / 2, float(int(position) / 3) / 2});
}

void UIScrollRectFix::Arrange(Vec size) {
  constexpr float kHandle = .1f;
  Scroll::Arrange(size);
  if (!verticalHandle) return;
  const float low = Part().y * (1 - kHandle);
  verticalHandle->place.low.y = low;
  verticalHandle->place.high.y = low + kHandle;
}

engine::Routine LazyLoadObject::LoadLater() {
  co_await engine::Seconds(fireDelay);
  if (sceneName.empty()) co_return;
  co_await engine::TheWorld().Load(sceneName, true);
  Owner().Destroy();
}
}
