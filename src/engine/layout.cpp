#include "engine/object.hpp"
#include "engine/screen.hpp"
#include "engine/standing.hpp"

namespace engine {
static void Along(float low, float high, float pivot, float pos, float own, float before, float after, float room,
                  float& at, float& length) {
  if (low == high) {
    length = own;
    at = low * room + pos - pivot * own + (low == 0 ? before : low == 1 ? -after : 0);
  } else {
    length = (high - low) * room - before - after;
    at = low * room + before + pos;
  }
}

Box RectIn(const Place& p, Vec room) {
  Box box;
  Along(p.low.x, p.high.x, p.pivot.x, p.pos.x, p.size.x, p.inset[0], p.inset[2], room.x, box.x, box.w);
  Along(p.low.y, p.high.y, p.pivot.y, p.pos.y, p.size.y, p.inset[1], p.inset[3], room.y, box.y, box.h);
  return box;
}

static Box RectIn(const Object& o, Vec room) { return o.slot ? *o.slot : RectIn(o.place, room); }

static Transform InParent(const Object& o, const Box& rect) {
  const Vec pivot{o.place.pivot.x * rect.w, o.place.pivot.y * rect.h};
  const float narrow = o.yaw == 0 ? 1 : std::abs(std::cos(o.yaw * 3.14159265f / 180));
  Transform t{Turned({o.scale * narrow, 0}, o.turn), Turned({0, o.scale}, o.turn), {}};
  t.origin = Vec{rect.x, rect.y} + pivot + o.shift - t.Direction(pivot);
  return t;
}

Standing StandIn(const Object& o, const Standing& parent) {
  const Box rect = RectIn(o, parent.size);
  return {{rect.w, rect.h}, parent.toScreen * InParent(o, rect)};
}
Standing StandingOf(const Object* o) {
  if (!o || !o->Parent()) return {TheScreen().Size(), {}};
  return StandIn(*o, StandingOf(o->Parent()));
}

Vec Object::Size() const {
  if (!parent) return TheScreen().Size();
  const Box rect = Rect();
  return {rect.w, rect.h};
}
Box Object::Rect() const {
  if (slot) return *slot;
  const bool fixed = place.low == Vec{} && place.high == Vec{};
  return RectIn(*this, fixed || !parent ? Vec{} : parent->Size());
}
Transform Object::ToScreen() const { return StandingOf(this).toScreen; }

void Object::SetSize(Vec size) {
  const Vec now = Size();
  auto set = [](float low, float high, float pivot, float is, float wanted, float& own, float& before, float& after) {
    if (low == high) return void(own = wanted);
    before += pivot * (is - wanted);
    after += (1 - pivot) * (is - wanted);
  };
  Place& p = place;
  set(p.low.x, p.high.x, p.pivot.x, now.x, size.x, p.size.x, p.inset[0], p.inset[2]);
  set(p.low.y, p.high.y, p.pivot.y, now.y, size.y, p.size.y, p.inset[1], p.inset[3]);
}

Vec Object::Position() const {
  const auto [size, toScreen] = StandingOf(this);
  return toScreen({place.pivot.x * size.x, place.pivot.y * size.y});
}
void Object::SetPosition(Vec onScreen) {
  if (!parent) return;
  const Transform up = parent->ToScreen().Inverse();
  place.pos = place.pos + up(onScreen) - up(Position());
}
Box Object::Bounds() const {
  const auto [size, t] = StandingOf(this);
  const Vec corners[] = {t({}), t({size.x, 0}), t({0, size.y}), t(size)};
  Vec low = corners[0], high = corners[0];
  for (const Vec c : corners) {
    low = {std::min(low.x, c.x), std::min(low.y, c.y)};
    high = {std::max(high.x, c.x), std::max(high.y, c.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

template <class F>
static void EachShown(const Object& o, F visit) {  // by index: lists may grow meanwhile
  for (size_t i = 0; i < o.Children().size(); ++i)
    if (Object& child = *o.Children()[i]; child.ActiveSelf() && child.Alive()) visit(child);
}

// Contents first: a group asks its children for their sizes. Tells whether anything changed.
static bool FitAll(Object& o, Vec size) {
  bool changed = false;
  EachShown(o, [&](Object& child) {
    const Box rect = RectIn(child, size);
    changed |= FitAll(child, {rect.w, rect.h});
  });
  Vec fitted = size;
  for (size_t i = 0; i < o.Components().size(); ++i)
    if (Component& c = *o.Components()[i]; c.IsEnabled() && c.Alive()) fitted = c.Fit(fitted);
  if (fitted == size || !o.Parent()) return changed;
  if (o.slot) {
    o.place.size = fitted;
    o.slot->w = fitted.x, o.slot->h = fitted.y;
  } else {
    o.SetSize(fitted);
  }
  return true;
}
static void ArrangeAll(Object& o, Vec size) {
  for (size_t i = 0; i < o.Components().size(); ++i)
    if (Component& c = *o.Components()[i]; c.IsEnabled() && c.Alive()) Guarded("Arrange", [&] { c.Arrange(size); });
  EachShown(o, [&](Object& child) {
    const Box rect = RectIn(child, size);
    ArrangeAll(child, {rect.w, rect.h});
  });
}

void LayoutNow(Object& group) {
  // A width given in one round may change a height in the next; what still moves then waits for the next frame.
  for (int round = 0; round < 3; ++round) {
    const bool changed = FitAll(group, group.Size());
    if (round > 0 && !changed) return;
    ArrangeAll(group, group.Size());
  }
}
}
