#include "engine/layoutcheck.hpp"

#include <sstream>

#include "engine/bitmap.hpp"
#include "engine/blueprint.hpp"
#include "engine/childrun.hpp"
#include "engine/painter.hpp"
#include "engine/widgets.hpp"
#include "engine/world.hpp"

namespace engine {
static bool IsScreen(const Object& built) {
  const auto canvases = built.GetAllInChildren<Canvas>(true);
  return std::any_of(canvases.begin(), canvases.end(), [](auto* canvas) { return !canvas->overrides; });
}
Object& ShowSample(const std::string& view) {
  auto built = BuildScene(view);
  Object* root = &TheWorld().Add("Sample");
  root->place = {.low = {0, 0}, .high = {1, 1}};
  if (!IsScreen(*built)) {  // a part of a screen stands in the middle of an empty one
    root->Add<Canvas>();
    for (auto& part : built->Children()) part->place = {.size = part->place.size};
  }
  built->place = {.low = {0, 0}, .high = {1, 1}};
  root->AddChild(std::move(built));
  for (auto& component : root->GetAllInChildren<Component>()) component->Sample();
  return *root;
}

class LayoutCheck {
 public:
  LayoutCheck(const std::string& view, const Device& device, std::vector<std::string>& found)
      : view(view), device(device), found(found) {
    const auto& [left, top, right, bottom] = TheScreen().Inset();
    const Vec size = TheScreen().Size();
    safe = {left, top, size.x - left - right, size.y - top - bottom};
    thumb = 9 / device.millimetres * size.y;
  }
  void Run(const Object& root) {
    for (auto* object : TheScreen().FrontToBack())
      if (object->IsWithin(root) && !IsScrolled(*object)) {
        if (auto* label = object->Get<Label>()) CheckText(*label);
        if (auto* tap = object->Get<Tap>()) CheckTap(*tap);
      }
  }

 private:
  // What stands in a window of its own comes into sight when it is wanted.
  static bool IsScrolled(const Object& object) {
    for (const Object* o = object.Parent(); o; o = o->Parent())
      for (auto& component : o->Components())
        if (component->Clips()) return true;
    return false;
  }
  void Add(const Object& object, const std::string& what) {
    found.push_back(fmt::format("{} on {}: {}: {}", view, device.name, object.Path(), what));
  }
  // Waiting beside the screen is fine, and so is whatever covers all of it.
  void CheckSafe(const Object& object, Box box) {
    const Vec screen = TheScreen().Size();
    const auto within = [](Box a, Box b) {
      return a.x >= b.x - 1 && a.y >= b.y - 1 && a.x + a.w <= b.x + b.w + 1 && a.y + a.h <= b.y + b.h + 1;
    };
    const bool beside = box.x >= screen.x || box.y >= screen.y || box.x + box.w <= 0 || box.y + box.h <= 0;
    if (!beside && !within(box, safe) && !within(safe, box))
      Add(object, fmt::format("leaves the safe area: {:.0f},{:.0f} {:.0f}x{:.0f}", box.x, box.y, box.w, box.h));
  }

  void CheckText(const Label& label) {
    if (label.text.empty() || !label.style) return;
    const Object& object = label.Owner();
    const Vec size = object.Size();
    if (!TextFits(label.text, *label.style, size)) return Add(object, "the text is cut off: " + label.text);
    const Vec text = MeasureText(label.text, *label.style, size.x);
    const float left = (size.x - text.x) / 2 * float(int(label.align)), top = (size.y - text.y) / 2;
    const Transform toScreen = object.ToScreen();
    const Vec from = toScreen({left, top}), to = toScreen({left + text.x, top + text.y});
    if (toScreen.Upright()) CheckSafe(object, {from.x, from.y, to.x - from.x, to.y - from.y});
  }

  void CheckTap(const Tap& tap) {
    const Object& object = tap.Owner();
    const Box box = object.Bounds();
    CheckSafe(object, box);
    if (!TheScreen().Under(box.Center()) && !Box{0, 0, TheScreen().Size().x, TheScreen().Size().y}.Has(box.Center()))
      return;
    const Object* under = TheScreen().Under(box.Center());
    if (!under || !under->IsWithin(object)) Add(object, "is covered by " + (under ? under->Path() : "something else"));
    const float margins = 2 * Input::kTouchMargin;
    if (std::min(box.w, box.h) + margins < thumb - 1)
      Add(object,
          fmt::format("is too small for a thumb: {:.0f}x{:.0f}, at least {:.0f}", box.w, box.h, thumb - margins));
  }

  const std::string& view;
  const Device& device;
  std::vector<std::string>& found;
  Box safe;
  float thumb;
};

static std::vector<std::string> CheckView(const std::string& view) {
  std::vector<std::string> found;
  for (auto& device : kDevices) {
    TheScreen().Resize(device.width, device.height, device.inset);
    const Ref<Object> root(ShowSample(view));
    for (int i = 0; i < 20; ++i) TheWorld().Step(.05);
    if (!root) continue;  // it has led on to another scene
    LayoutCheck(view, device, found).Run(*root);
    root->Destroy();
    TheWorld().Step(0);
  }
  return found;
}

// Scenes start services and load others, so each view is tried in a process of its own.
std::vector<std::string> CheckLayout(const std::string& only) {
  std::vector<std::string> found;
  for (auto& view : ViewNames()) {
    if ((!only.empty() && view != only) || Load(view).part) continue;
    try {
      std::istringstream lines(ChildRun([&] { return fmt::format("{}", fmt::join(CheckView(view), "\n")); }).Result());
      for (std::string line; std::getline(lines, line);) found.push_back(line);
    } catch (const std::exception& error) {
      found.push_back(view + ": " + error.what());
    }
  }
  return found;
}
}
