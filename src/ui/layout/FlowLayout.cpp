/*
 * Places the active, living children of an object in a row or a column by writing their slots.
 * SizeThatFits measures, UpdateLayout places within the owner's present size, and SizeToFit
 * resizes the owner first and then places. Padding is indexed left, top, right, bottom.
 */
#include "ui/layout/FlowLayout.hpp"

namespace cribbage {
REGISTER(HorizontalFlowLayout)
REGISTER(VerticalFlowLayout)
REGISTER(AutoResizeFlowLayout)

void FlowLayout::SetAlignment(AlignmentType value) {
  m_alignment = value;
  UpdateLayout();
}
void FlowLayout::SizeToFit() {
  Owner().SetSize(SizeThatFits());
  UpdateLayout();
}
std::vector<Object*> FlowLayout::Items() const {
  std::vector<Object*> items;
  for (auto& child : Owner().Children())
    if (child->ActiveSelf() && child->Alive()) items.push_back(child.get());
  return items;
}
void FlowLayout::Disabled() {
  // Goes over all children, not Items(), so that one which has become inactive loses its slot too.
  for (auto& child : Owner().Children()) child->slot.reset();
}

// A scaled child stands about its pivot, so its slot begins beside the place it seems to take.
static void Put(Object& child, Vec corner, float scale) {
  const auto& [size, pivot] = std::pair(child.place.size, child.place.pivot);
  // For a child 100 wide with pivot .5 and scale .5, a corner at 0 gives a slot from -25 to 75;
  // drawn half as wide about its middle, it covers 0 to 50.
  child.slot = engine::Box{corner.x - size.x * pivot.x * (1 - scale), corner.y, size.x, size.y};
}
static float Gaps(const std::vector<Object*>& items, float spacing) { return spacing * (float(items.size()) - 1); }

Vec HorizontalFlowLayout::SizeThatFits() const {
  const auto items = Items();
  float width = Gaps(items, spacing) + padding[0] + padding[2];
  // Three children of 50 with spacing 10 and side paddings of 5 need 150 + 20 + 10 = 180.
  for (auto* child : items) width += child->place.size.x * child->scale;
  return {width, Owner().Size().y};
}
void HorizontalFlowLayout::UpdateLayout() {
  const Vec size = Owner().Size();
  const float needed = SizeThatFits().x;
  // `needed` includes both paddings, so the middle case adds the left one back: 180 in a width of
  // 300 starts at 150 + 5 - 90 = 65.
  float x = Across() == Side::Near     ? padding[0]
            : Across() == Side::Middle ? size.x / 2 + padding[0] - needed / 2
                                       : size.x - padding[2] - needed;
  for (auto* child : Items()) {
    const float height = child->place.size.y;
    const float y = Down() == Side::Near     ? padding[1]
                    : Down() == Side::Middle ? (size.y - height) / 2
                                             : size.y - height - padding[3];
    Put(*child, {x, y}, child->scale);
    x += child->place.size.x * child->scale + spacing;
  }
}

Vec VerticalFlowLayout::SizeThatFits() const {
  const auto items = Items();
  float height = Gaps(items, spacing);
  for (auto* child : items) height += child->place.size.y;
  return {Owner().Size().x, height};
}
void VerticalFlowLayout::UpdateLayout() {
  const Vec size = Owner().Size();
  // At the far side the column grows from the bottom, so the first child is the lowest and y is a
  // child's lower edge. With height 200, padding 10 and spacing 5, a child of 30 stands at 160 and
  // the next one ends at 155.
  const bool upwards = Down() == Side::Far;
  float y = Down() == Side::Near     ? padding[1]
            : Down() == Side::Middle ? (size.y - SizeThatFits().y) / 2
                                     : size.y - padding[3];
  for (auto* child : Items()) {
    const Vec own = child->place.size;
    const float x = Across() == Side::Near     ? padding[0]
                    : Across() == Side::Middle ? (size.x - own.x) / 2
                                               : size.x - own.x - padding[2];
    Put(*child, {x, upwards ? y - own.y : y}, 1);
    y += upwards ? -own.y - spacing : own.y + spacing;
  }
}

void AutoResizeFlowLayout::Frame() {
  if (!layout) return;
  const Vec size = layout->SizeThatFits(), change = size - lastSize;
  // Compares squared lengths, so changes below a hundred-thousandth are ignored. Children that
  // change without altering the total size don't cause a new layout here.
  if (change.x * change.x + change.y * change.y < 1e-10f) return;
  lastSize = size;
  layout->SizeToFit();
}
}
