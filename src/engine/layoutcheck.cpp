#include "engine/layoutcheck.hpp"

#include <malloc.h>

#include "base/log.hpp"
#include "engine/blueprint.hpp"
#include "engine/check.hpp"
#include "engine/childrun.hpp"
#include "engine/glance.hpp"
#include "engine/origins.hpp"
#include "engine/parallel.hpp"
#include "engine/scroll.hpp"
#include "engine/sketch.hpp"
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

// What stands in windows of its own is brought into sight, one window after the other.
static void ScrollThrough(const Ref<Object>& root, const std::function<void()>& look) {
  if (!root) return;
  for (const Ref<Scroll> scroll : root->GetAllInChildren<Scroll>()) {
    if (!scroll) continue;
    const Vec room = scroll->Room(), size = scroll->Owner().Size();
    const float windows = std::max(room.x / std::max(1.f, size.x), room.y / std::max(1.f, size.y));
    const int steps = std::min(4, int(std::ceil(windows)));
    for (int i = 1; i <= steps && scroll; ++i) {
      scroll->SetPart({float(i) / float(steps), float(i) / float(steps)});
      TheWorld().Step(.05);
      look();
    }
  }
}
static void LookThrough(const Ref<Object>& root, const std::function<void()>& look) {
  ScrollThrough(root, look);
  if (!root) return;
  for (const Ref<Toggle> tab : root->GetAllInChildren<Toggle>()) {
    if (!tab || tab->on || !tab->Owner().GetInParents<ToggleGroup>()) continue;
    tab->Set(true);
    for (int i = 0; i < 10; ++i) TheWorld().Step(.05);
    look();
    ScrollThrough(root, look);
  }
}

// Shadows and grain take most of the time and hide nothing.
static void DrawPlainly() {
  for (auto& [name, surface] : TheTheme().surfaces) surface.grain.clear(), surface.shadow = 0, surface.glow = {};
}

// Looks early, because notices go by themselves, and again when what comes late has come.
static void CheckOn(const Device& device, const std::string& view, Sketch& sketch,
                    const std::function<void(std::string)>& hear) {
  sketch.Use(device);
  Origins::Keep();
  const Ref<Object> backdrop(Open("Backdrop")), root(ShowSample(view));
  const auto look = [&] {
    if (!root) return;
    for (auto& [object, what, measures] : Glance(sketch, *root, device))
      hear(fmt::format("{}\t{}\t{}", Origins::Finding(*object, what), measures, device.name));
  };
  std::vector<DrawCommand> seen;
  for (const double seconds : {1.2, 1.4}) {
    for (double t = 0; t < seconds; t += .05) TheWorld().Step(.05);
    if (!root) return;  // it has led on to another scene
    if (auto now = sketch.Commands(); std::exchange(seen, now) != now) look();
  }
  LookThrough(root, look);
  if (root) root->Destroy();
  if (backdrop) backdrop->Destroy();
  TheWorld().Step(0);
}

// A scene starts the game, which can't be started twice.
struct LayoutRun {
  std::string view;
  std::vector<const Device*> devices;
};
static std::string CheckView(const LayoutRun& run) {
  mallopt(M_MMAP_THRESHOLD, 256 << 20), mallopt(M_TRIM_THRESHOLD, 256 << 20);  // fresh memory costs more than drawing
  DrawPlainly();
  WorkAlone();
  Sketch sketch;
  std::vector<std::string> found;
  const auto hear = [&](std::string line) {
    if (std::find(found.begin(), found.end(), line) == found.end()) found.push_back(std::move(line));
  };
  Log::SetListener(  // a picture that doesn't exist, above all
      [&](auto, const std::string& line) {
        if (line.find(": drawing: ") != line.npos) hear(fmt::format("{}:1: {}", *Load(run.view).where.file, line));
      },
      LogKind::Error);
  for (auto* device : run.devices) CheckOn(*device, run.view, sketch, hear);
  return fmt::format("{}", fmt::join(found, "\n"));
}

// What is wrong on several screens is told once.
class LayoutFindings {
 public:
  void Add(const std::string& line) {
    std::vector<std::string> parts;
    for (size_t from = 0, to = 0; to != line.npos; from = to + 1)
      to = line.find('\t', from), parts.push_back(line.substr(from, to - from));
    parts.resize(3);
    auto known = std::find_if(all.begin(), all.end(), [&](auto& finding) { return finding.what == parts[0]; });
    if (known == all.end()) known = all.insert(all.end(), {parts[0], parts[1], {}});
    auto& devices = known->devices;
    if (std::find(devices.begin(), devices.end(), parts[2]) == devices.end()) devices.push_back(parts[2]);
  }
  std::vector<std::string> Lines() const {
    std::vector<std::string> lines;
    for (auto& [what, measures, devices] : all) {
      const bool everywhere = devices.size() == std::size(kDevices) || devices[0].empty();
      lines.push_back(what + (measures.empty() ? "" : ": " + measures) +
                      (everywhere ? "" : fmt::format(" (on {})", fmt::join(devices, ", "))));
    }
    return lines;
  }

 private:
  struct Finding {
    std::string what, measures;
    std::vector<std::string> devices;
  };
  std::vector<Finding> all;
};

std::vector<std::string> CheckLayout(const std::string& only) {
  std::vector<LayoutRun> runs;
  for (auto& view : CheckedViews(only)) {
    const bool starts = Load(view).where.file->find("/scenes/") != std::string::npos;
    if (!starts) runs.push_back({view, {}});
    for (auto& device : kDevices) {
      if (starts) runs.push_back({view, {}});
      runs.back().devices.push_back(&device);
    }
  }
  std::vector<std::string> names;
  for (auto& run : runs) names.push_back(run.view);
  LayoutFindings found;
  InProcesses(
      names, [&](size_t i) { return CheckView(runs[i]); }, [&](size_t, const std::string& line) { found.Add(line); });
  return found.Lines();
}
}
