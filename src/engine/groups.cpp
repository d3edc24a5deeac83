#include "engine/groups.hpp"

#include "engine/screen.hpp"
#include "engine/standing.hpp"
#include "engine/template.hpp"

namespace engine {
REGISTER(Row)
REGISTER(Column)
REGISTER(Flow)
REGISTER(Grid)
REGISTER(SafeArea)

std::vector<Object*> LayoutGroup::Items() const {
  std::vector<Object*> items;
  for (auto& child : Owner().Children())
    if (child->ActiveSelf() && child->Alive() && !child->place.apart) items.push_back(child.get());
  return items;
}
void LayoutGroup::Disabled() {
  for (auto& child : Owner().Children()) child->slot.reset();
}

Vec LayoutGroup::Fit(Vec size) {
  if (fit == FitSides::None) return size;
  const Vec content = ContentSize(size);
  if (fit != FitSides::Height) size.x = content.x;
  if (fit != FitSides::Width) size.y = content.y;
  return size;
}

static float SpareStart(Packing align, float spare) {
  return align == Packing::Start ? 0 : align == Packing::Center ? spare / 2 : spare;
}

// One line of children. Sides are swapped for columns, so that x is always the way they follow each other.
struct Axis {
  bool across;
  float Main(Vec v) const { return across ? v.x : v.y; }
  float Side(Vec v) const { return across ? v.y : v.x; }
  Box Make(float at, float off, float main, float side) const {
    return across ? Box{at, off, main, side} : Box{off, at, side, main};
  }
};

static Vec LineSize(const std::vector<Object*>& items, float spacing, Axis axis) {
  float main = items.empty() ? 0 : spacing * float(items.size() - 1), side = 0;
  for (auto* o : items) {
    main += axis.Main(o->place.size);
    const bool fills = axis.Side(o->place.low) != axis.Side(o->place.high);
    if (!fills) side = std::max(side, axis.Side(o->place.size));
  }
  return axis.across ? Vec{main, side} : Vec{side, main};
}

static void PlaceLine(const std::vector<Object*>& items, Box room, float spacing, Packing align, Axis axis) {
  const Vec size{room.w, room.h}, start{room.x, room.y};
  float grow = 0;
  for (auto* o : items) grow += o->place.grow;
  const float spare = axis.Main(size) - axis.Main(LineSize(items, spacing, axis));
  float at = axis.Main(start) + (grow > 0 ? 0 : SpareStart(align, spare));
  for (auto* o : items) {
    const Place& p = o->place;
    const float main = axis.Main(p.size) + (grow > 0 ? spare * p.grow / grow : 0);
    const float low = axis.Side(p.low), span = axis.Side(size);
    const bool fills = low != axis.Side(p.high);
    const float side = fills ? span : axis.Side(p.size);
    o->slot = axis.Make(at, axis.Side(start) + (fills ? 0 : (span - side) * low + axis.Side(p.pos)), main, side);
    at += main + spacing;
  }
}

static Box Inside(Vec size, const std::array<float, 4>& padding) {
  return {padding[0], padding[1], size.x - padding[0] - padding[2], size.y - padding[1] - padding[3]};
}
static Vec Padded(Vec content, const std::array<float, 4>& padding) {
  return {content.x + padding[0] + padding[2], content.y + padding[1] + padding[3]};
}

Vec Row::ContentSize(Vec) const { return Padded(LineSize(Items(), spacing, {true}), padding); }
void Row::Arrange(Vec size) { PlaceLine(Items(), Inside(size, padding), spacing, align, {true}); }
Vec Column::ContentSize(Vec) const { return Padded(LineSize(Items(), spacing, {false}), padding); }
void Column::Arrange(Vec size) { PlaceLine(Items(), Inside(size, padding), spacing, align, {false}); }

std::vector<Flow::Line> Flow::Lines(float room) const {
  std::vector<Line> lines;
  for (auto* o : Items()) {
    const Vec size = o->place.size;
    if (lines.empty() || lines.back().width + spacing + size.x > room + .01f) lines.push_back({{}, -spacing, 0});
    Line& line = lines.back();
    line.items.push_back(o);
    line.width += spacing + size.x;
    line.height = std::max(line.height, size.y);
  }
  return lines;
}
Vec Flow::ContentSize(Vec size) const {
  Vec content{0, -lineSpacing};
  const auto lines = Lines(fit == FitSides::Width || fit == FitSides::Both ? 1e9f : Inside(size, padding).w);
  for (auto& line : lines) content = {std::max(content.x, line.width), content.y + lineSpacing + line.height};
  return Padded(lines.empty() ? Vec{} : content, padding);
}
void Flow::Arrange(Vec size) {
  Box room = Inside(size, padding);
  for (auto& line : Lines(room.w)) {
    PlaceLine(line.items, {room.x, room.y, room.w, line.height}, spacing, align, {true});
    room.y += line.height + lineSpacing;
  }
}

int Grid::Columns(float room) const {
  return columns > 0 ? columns : std::max(1, int((room + spacing + .01f) / std::max(1.f, cellWidth + spacing)));
}
Vec Grid::ContentSize(Vec size) const {
  const int count = int(Items().size()), wide = Columns(Inside(size, padding).w), high = (count + wide - 1) / wide;
  const int used = std::min(count, wide);
  const Vec content{float(used) * (cellWidth + spacing) - spacing,
                    float(high) * (cellHeight + lineSpacing) - lineSpacing};
  return Padded(count ? content : Vec{}, padding);
}
void Grid::Arrange(Vec size) {
  const Box room = Inside(size, padding);
  const auto items = Items();
  const int wide = Columns(room.w), used = std::min(int(items.size()), wide);
  const float left = room.x + SpareStart(align, room.w - float(used) * (cellWidth + spacing) + spacing);
  for (int i = 0; i < int(items.size()); ++i)
    items[size_t(i)]->slot = Box{left + float(i % wide) * (cellWidth + spacing),
                                 room.y + float(i / wide) * (cellHeight + lineSpacing), cellWidth, cellHeight};
}

void SafeArea::Arrange(Vec size) {
  const Box room = Inside(size, TheScreen().Inset());
  for (auto& child : Owner().Children()) {
    const Box rect = RectIn(child->place, {room.w, room.h});
    child->slot = Box{room.x + rect.x, room.y + rect.y, rect.w, rect.h};
  }
}
}
