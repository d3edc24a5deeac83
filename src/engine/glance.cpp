#include "engine/glance.hpp"

#include "engine/legible.hpp"
#include "engine/painter.hpp"

namespace engine {
static Box Common(Box a, Box b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.f, std::min(a.x + a.w, b.x + b.w) - x), std::max(0.f, std::min(a.y + a.h, b.y + b.h) - y)};
}
static bool Within(Box inner, Box outer, float slack = 1) {
  return inner.x >= outer.x - slack && inner.y >= outer.y - slack && inner.x + inner.w <= outer.x + outer.w + slack &&
         inner.y + inner.h <= outer.y + outer.h + slack;
}

// Notes whether anything but surfaces is drawn.
class Marks : public Painter {
 public:
  bool any = false;
  void At(const Transform&, float) override {}
  void Shape(Box, const Surface&) override {}
  void Picture(Box, const std::string&, Color) override { any = true; }
  void Part(Box, const std::string&, Box, Color) override { any = true; }
  bool Text(Box, const std::string&, const TextStyle&, Color, Align) override { return any = true; }
  void Mesh(std::span<const Vertex>, std::span<const int>, const std::string&, float) override { any = true; }
  void Computed(const std::string&, const std::function<Drawn(float)>&) override { any = true; }
  void PushClip(Box, float) override {}
  void PopClip() override {}
  void BeginGroup(float) override {}
  void EndGroup() override {}
  void Distort(float, float) override {}
};
static bool ShowsMarks(Object& object) {
  if (!object.ActiveSelf() || !object.Alive() || object.alpha <= 0) return false;
  Marks marks;
  for (auto& component : object.Components())
    if (component->ActiveAndEnabled()) component->Draw(marks, object.Size());
  return marks.any || std::any_of(object.Children().begin(), object.Children().end(),
                                  [](auto& child) { return ShowsMarks(*child); });
}

class Gaze {
 public:
  Gaze(const Object& root, const Device& device) : root(root) {
    const auto& [left, top, right, bottom] = TheScreen().Inset();
    const Vec size = TheScreen().Size();
    screen = {0, 0, size.x, size.y};
    safe = {left, top, size.x - left - right, size.y - top - bottom};
    thumb = 9 / device.millimetres * size.y;
  }
  void Run(Sketch& sketch) {
    std::vector<Label*> labels;
    for (auto* object : TheScreen().FrontToBack()) {
      if (!object->IsWithin(root)) continue;
      if (InSight(*object)) {
        if (auto* label = object->Get<Label>(); label && !label->text.empty()) labels.push_back(label);
        if (auto* tap = object->Get<Tap>()) CheckTap(*tap);
        if (auto* group = object->Get<LayoutGroup>()) CheckGroup(*group);
      }
      if (Shuts(*object)) break;
    }
    texts = Read(sketch, labels);
    for (auto& text : texts) CheckText(text);
    CheckOverlaps();
  }
  std::vector<Oddity> found;

 private:
  void Add(const Object& object, const std::string& what, const std::string& measures = {}) {
    found.push_back({const_cast<Object*>(&object), what, measures});
  }
  static bool IsScrolled(const Object& object) {
    for (const Object* o = object.Parent(); o; o = o->Parent())
      for (auto& component : o->Components())
        if (component->Clips()) return true;
    return false;
  }
  // What stands in a window of its own is looked at when it has been scrolled there.
  static bool InSight(const Object& object) {
    for (const Object* o = object.Parent(); o; o = o->Parent())
      for (auto& component : o->Components())
        if (component->Clips() && !Within(object.Bounds(), o->Bounds(), 4)) return false;
    return true;
  }
  // Behind it nobody is meant to read or press anything.
  bool Shuts(const Object& object) const {
    const auto& all = object.Components();
    return std::any_of(all.begin(), all.end(), [](auto& c) { return c->ActiveAndEnabled() && c->Solid(); }) &&
           Within(safe, object.Bounds());
  }

  // Waiting beside the screen is fine, and so is whatever covers all of it.
  void CheckSafe(const Object& object, Box box) {
    if (IsScrolled(object)) return;
    if (Common(box, screen).w > 0 && Common(box, screen).h > 0 && !Within(box, safe) && !Within(safe, box))
      Add(object, "leaves the safe area", fmt::format("{:.0f},{:.0f} {:.0f}x{:.0f}", box.x, box.y, box.w, box.h));
  }

  void CheckText(const Writing& text) {
    const Label& label = *text.label;
    const Object& object = label.Owner();
    const auto about = [&](const std::string& fault) { return fmt::format("{}: {}", fault, label.text); };
    if (!TextFits(label.text, label.Style(), object.Size())) return Add(object, about("the text is cut off"));
    CheckSafe(object, text.box);
    if (text.box.w <= 0 || !Within(text.box, screen)) return;
    if (text.clear < .25f)
      Add(object, about("the text is as pale as what lies below"));
    else if (text.seen < .25f * text.clear)
      Add(object, about("the text is covered"));
    else if (text.hidden > .15f || text.seen < .7f * text.clear)
      Add(object, about("a part of the text is covered"));
    CheckPanel(text);
  }

  void CheckPanel(const Writing& text) {
    for (const Object* o = text.label->Owner().Parent(); o && o != &root; o = o->Parent()) {
      if (const auto* plate = o->Get<Picture>(); plate && Within(text.box, o->Bounds(), 4))
        return;  // a sign of its own
      auto* panel = o->Get<Panel>();
      if (!panel || !panel->surface || Within(safe, o->Bounds())) continue;
      const Box inside = Common(text.box, o->Bounds());
      if (inside.w * inside.h < .95f * text.box.w * text.box.h)
        Add(text.label->Owner(), fmt::format("the text stands outside '{}': {}", o->name, text.label->text));
      return;
    }
  }

  void CheckOverlaps() {
    for (size_t i = 0; i < texts.size(); ++i)
      for (size_t j = 0; j < i; ++j) {
        const Box both = Common(texts[i].box, texts[j].box);
        const Box &a = texts[i].box, &b = texts[j].box;
        const float gap = std::max(a.x - b.x - b.w, b.x - a.x - a.w);
        if (gap > 0 && gap < 5 && std::min(a.y + a.h, b.y + b.h) - std::max(a.y, b.y) > .6f * std::min(a.h, b.h))
          Add(texts[i].label->Owner(),
              fmt::format("two texts touch: {} / {}", texts[i].label->text, texts[j].label->text));
        if (both.w > 6 && both.h > .2f * std::min(a.h, b.h))
          Add(texts[i].label->Owner(),
              fmt::format("two texts lie over each other: {} / {}", texts[i].label->text, texts[j].label->text));
      }
  }

  void CheckGroup(const LayoutGroup& group) {
    const Object& object = group.Owner();
    const Vec size = object.Size(), content = group.ContentSize(size);
    if (content.x > size.x + 2 || content.y > size.y + 2)
      Add(object, "its content is larger than its place",
          fmt::format("{:.0f}x{:.0f} in {:.0f}x{:.0f}", content.x, content.y, size.x, size.y));
  }

  void CheckTap(const Tap& tap) {
    Object& object = tap.Owner();
    const Box box = object.Bounds();
    CheckSafe(object, box);
    if (dynamic_cast<const Button*>(&tap) && object.Parent()->Parent() != &root && !ShowsMarks(object))
      Add(object, "is an empty button");
    const Object* under = TheScreen().Under(box.Center());
    if (!under && !screen.Has(box.Center())) return;
    if (!under || !under->IsWithin(object)) Add(object, "is covered by " + (under ? under->Path() : "something else"));
    const float margins = 2 * Input::kTouchMargin;
    if (std::min(box.w, box.h) + margins < thumb - 1)
      Add(object, "is too small for a thumb",
          fmt::format("{:.0f}x{:.0f}, at least {:.0f}", box.w, box.h, thumb - margins));
  }

  const Object& root;
  Box screen, safe;
  float thumb;
  std::vector<Writing> texts;
};

std::vector<Oddity> Glance(Sketch& sketch, const Object& root, const Device& device) {
  Gaze gaze(root, device);
  gaze.Run(sketch);
  return std::move(gaze.found);
}
}
