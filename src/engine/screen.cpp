#include "engine/screen.hpp"

#include "engine/painter.hpp"
#include "engine/standing.hpp"
#include "engine/template.hpp"
#include "engine/time.hpp"
#include "engine/world.hpp"

namespace engine {
REGISTER(Canvas)
REGISTER(Group)

Screen& TheScreen() {
  static Screen screen;
  return screen;
}

void Screen::Resize(int width, int height, std::array<float, 4> insetPixels) {
  constexpr float kLeastWidth = 1600, kLeastHeight = 1080;
  zoom = std::max(.01f, std::min(float(width) / kLeastWidth, float(height) / kLeastHeight));
  size = {float(width) / zoom, float(height) / zoom};
  for (size_t i = 0; i < 4; ++i) inset[i] = insetPixels[i] / zoom;
  resized.Raise();
}

static std::vector<Canvas*>& Canvases() {
  static std::vector<Canvas*> canvases;
  return canvases;
}
void Canvas::Created() {
  static long made = 0;
  age = ++made;
}
void Canvas::Enabled() {
  static const auto layout = TheWorld().draw.Subscribe([] { TheScreen().Layout(); });
  Canvases().push_back(this);
  openedAt = TheClock().Real();
}
void Canvas::Disabled() { std::erase(Canvases(), this); }

static bool StandsAlone(const Canvas& canvas) {
  const Object* parent = canvas.Owner().Parent();
  return canvas.overrides || !parent || !parent->GetInParents<Canvas>();
}

std::vector<Canvas*> Screen::Layers() const {
  std::vector<Canvas*> layers;
  for (auto* canvas : Canvases())
    if (canvas->Alive() && StandsAlone(*canvas)) layers.push_back(canvas);
  std::sort(layers.begin(), layers.end(), [](auto* a, auto* b) {
    return std::tie(a->layer, a->order, a->age) < std::tie(b->layer, b->order, b->age);
  });
  return layers;
}

static bool Shown(const Object& o) { return o.ActiveSelf() && o.Alive() && o.alpha > 0; }
static bool IsOtherLayer(const Object& o) {
  const auto* canvas = o.Get<Canvas>();
  return canvas && canvas->overrides && canvas->ActiveAndEnabled();
}

// What fails in one frame fails in the next ones too.
static void LogOnce(const Component& component, const std::exception& error) {
  static std::set<std::string> known;
  auto line = fmt::format("{}: drawing: {}", component.OwnerName(), error.what());
  if (known.insert(line).second) LogError("{}", line);
}

struct DrawingWalk {
  Painter& painter;
  float zoom;
  void Draw(Object& o, const Standing& parent, bool first);
};

void DrawingWalk::Draw(Object& o, const Standing& parent, bool first) {
  if (!Shown(o) || (!first && IsOtherLayer(o))) return;
  const Standing own = StandIn(o, parent);
  if (own.toScreen.EdgeOn()) return;  // edge-on
  const bool group = o.alpha < 1 && !o.Children().empty();
  if (group) painter.BeginGroup(o.alpha);
  painter.At(Transform{{zoom, 0}, {0, zoom}, {}} * own.toScreen, group ? 1 : o.alpha);
  bool clips = false;
  float softness = 0;
  for (size_t i = 0; i < o.Components().size(); ++i) {
    Component& component = *o.Components()[i];
    if (!component.ActiveAndEnabled()) continue;
    if (component.Clips()) clips = true, softness = component.Softness();
    try {
      component.Draw(painter, own.size);
    } catch (const std::exception& error) {
      LogOnce(component, error);
    }
  }
  if (clips) painter.PushClip({0, 0, own.size.x, own.size.y}, softness);
  for (size_t i = 0; i < o.Children().size(); ++i) Draw(*o.Children()[i], own, false);
  if (clips) painter.PopClip();
  if (group) painter.EndGroup();
}

// What parents add to a canvas that is drawn apart from them.
static float FadedBy(const Object* parents) {
  float alpha = 1;
  for (; parents; parents = parents->Parent()) alpha *= parents->alpha;
  return alpha;
}

void Screen::Draw(Painter& painter) {
  for (auto* canvas : Layers()) {
    Object& o = canvas->Owner();
    const float faded = FadedBy(o.Parent());
    if (faded <= 0) continue;
    if (faded < 1) painter.BeginGroup(faded);
    DrawingWalk{painter, zoom}.Draw(o, StandingOf(o.Parent()), true);
    if (faded < 1) painter.EndGroup();
  }
}

void Screen::Layout() {
  for (auto* canvas : Layers()) LayoutNow(canvas->Owner());
}

// Visits what the pointer could meet, the topmost first, until the visitor has found its object.
class FrontWalk {
 public:
  FrontWalk(std::function<bool(Object&)> found, const Vec* point, bool soon = false)
      : found(std::move(found)), point(point), soon(soon) {}
  bool Visit(Object& o, const Standing& parent, bool first) {
    if (!(Shown(o) || (soon && FadesIn(o))) || (!first && IsOtherLayer(o))) return false;
    const auto* group = point ? o.Get<Group>() : nullptr;
    if (group && !group->blocks) return false;
    const Standing own = StandIn(o, parent);
    const bool inside = !point || Covers(own);
    if (!inside && std::any_of(o.Components().begin(), o.Components().end(), [](auto& c) { return c->Clips(); }))
      return false;
    for (size_t i = o.Children().size(); i-- > 0;)
      if (Visit(*o.Children()[i], own, false)) return true;
    return inside && found(o);
  }

 private:
  static bool FadesIn(const Object& o) { return o.ActiveSelf() && o.Alive() && HasJustOpened(o); }
  bool Covers(const Standing& own) const {
    if (own.toScreen.EdgeOn()) return false;
    return Box{0, 0, own.size.x, own.size.y}.Has(own.toScreen.Inverse()(*point));
  }
  std::function<bool(Object&)> found;
  const Vec* point;
  bool soon;
};

static void WalkFront(std::vector<Canvas*> layers, FrontWalk walk) {
  for (size_t i = layers.size(); i-- > 0;) {
    Object& o = layers[i]->Owner();
    if (FadedBy(o.Parent()) > 0 && walk.Visit(o, StandingOf(o.Parent()), true)) return;
  }
}

static bool IsSolid(Object& o) {
  return std::any_of(o.Components().begin(), o.Components().end(),
                     [](auto& c) { return c->ActiveAndEnabled() && c->Alive() && c->Solid(); });
}
Object* Screen::Under(Vec point, bool soon) const {
  Object* hit = nullptr;
  const auto take = [&](Object& o) { return IsSolid(o) && (hit = &o); };
  WalkFront(Layers(), FrontWalk(take, &point, soon));
  return hit;
}
std::vector<Object*> Screen::FrontToBack() const {
  std::vector<Object*> order;
  WalkFront(Layers(), FrontWalk([&](Object& o) { return order.push_back(&o), false; }, nullptr));
  return order;
}

bool Interactable(const Object& object) {
  for (const Object* o = &object; o; o = o->Parent())
    if (auto* group = o->Get<Group>()) {
      if (!group->interactable) return false;
      if (group->apart) return true;
    }
  return true;
}
bool IsClosing(const Object& object) {
  for (const Object* o = &object; o; o = o->Parent())
    if (auto* group = o->Get<Group>(); group && group->closing) return true;
  return false;
}
bool HasJustOpened(const Object& object) {
  constexpr double kGlance = .3;
  for (const Object* o = &object; o; o = o->Parent())
    if (auto* canvas = o->Get<Canvas>())
      if (canvas->layer > 0 && TheClock().Real() - canvas->openedAt < kGlance) return true;
  return false;
}
}
