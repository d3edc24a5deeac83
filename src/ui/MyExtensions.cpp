#include "ui/MyExtensions.hpp"

namespace cribbage::GameExtensions {
static float Overhang(const engine::Scroll& scroll) { return scroll.content->Size().x - scroll.Owner().Size().x; }

float MyExtensions::HorizontalOffsetForCenter(const engine::Scroll& scroll, float x) {
  return (x - scroll.Owner().Size().x / 2) / Overhang(scroll);
}
void MyExtensions::SetHorizontalOffset(engine::Scroll& scroll, float x) {
  const float overhang = Overhang(scroll);
  scroll.SetPart({overhang > 0 ? std::clamp(x / overhang, 0.f, 1.f) : 0, scroll.Part().y});
}
void MyExtensions::CenterOnHorizontalPosition(engine::Scroll& scroll, float x) {
  SetHorizontalOffset(scroll, x - scroll.Owner().Size().x / 2);
}
void MyExtensions::CenterOnChild(engine::Scroll& scroll, const Object& child) {
  if (child.Parent() != scroll.content.Get()) return LogError("Invalid child object specified");
  CenterOnHorizontalPosition(scroll, child.Rect().Center().x);
}

static Vec PivotOf(const Object& object) {
  const Vec size = object.Size(), pivot = object.place.pivot;
  return {size.x * pivot.x, size.y * pivot.y};
}
Vec MyExtensions::LocalCenter(const Object& rectangle) {
  const Object& parent = *rectangle.Parent();
  return parent.ToLocal(rectangle.Position()) - PivotOf(parent);
}
Vec MyExtensions::switchToRectTransform(const Object& from, const Object& to) {
  return to.place.pos + to.ToLocal(from.Position()) - PivotOf(to);
}
}
