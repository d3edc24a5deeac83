#include "engine/check.hpp"
#include "engine/screen.hpp"
#include "engine/template.hpp"
#include "engine/window.hpp"
#include "engine/world.hpp"
#include "tools/command.hpp"

using namespace engine;

static void FillSamples(Object& object) {
  for (auto& component : object.GetAllInChildren<Component>()) component->Sample();
}

// A part of a screen is shown in the middle of an empty one.
static void ShowView(const std::string& name) {
  Open("Backdrop");
  auto scene = BuildScene(name);
  const bool seen = scene->GetInChildren<Canvas>(true) != nullptr;
  Object& root = TheWorld().Add(std::move(scene));
  if (!seen) root.Add<Canvas>();
  root.place = {.low = {0, 0}, .high = {1, 1}};
  FillSamples(root);
}

COMMAND(shot, "shot VIEW OUT.png [--size WxH] [--at SECONDS] [--inset LEFT] [--driver NAME]",
        "draws a template or a scene without a display") {
  WindowOptions options{.hidden = true, .driver = arguments.Option("--driver", "software")};
  const std::string size = arguments.Option("--size", "1920x1080"), at = arguments.Option("--at", "1.2");
  if (std::sscanf(size.c_str(), "%dx%d", &options.width, &options.height) != 2)
    throw tools::UsageError("--size needs 1920x1080");
  options.inset[0] = float(arguments.Number("--inset", 0));
  if (arguments.Count() != 2) throw tools::UsageError("A view and a file are needed");
  Window window(options);
  ShowView(arguments[0]);
  for (double t = 0; t < std::strtod(at.c_str(), nullptr); t += 1 / 60.) TheWorld().Step(1 / 60.), window.Draw();
  SavePng(window.Capture(), arguments[1]);
  return 0;
}

COMMAND(check, "check views [NAME]", "plays every template and names what is unknown, missing or never ends") {
  if (arguments.Count() < 1 || arguments[0] != "views") throw tools::UsageError("What is to be checked?");
  const auto faults = CheckViews(arguments.Count() > 1 ? arguments[1] : "");
  for (auto& fault : faults) fmt::print("{}\n", fault);
  fmt::print("{} views, {} faults\n", ViewNames().size(), faults.size());
  return faults.empty() ? 0 : 1;
}
