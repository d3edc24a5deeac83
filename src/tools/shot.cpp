#include "engine/check.hpp"
#include "engine/childrun.hpp"
#include "engine/layoutcheck.hpp"
#include "engine/screen.hpp"
#include "engine/template.hpp"
#include "engine/window.hpp"
#include "engine/world.hpp"
#include "tools/command.hpp"

using namespace engine;

COMMAND(shot, "shot VIEW OUT.png [--size WxH] [--at SECONDS] [--inset LEFT] [--driver NAME]",
        "draws a template or a scene without a display") {
  WindowOptions options{.hidden = true, .driver = arguments.Option("--driver", "software")};
  const std::string size = arguments.Option("--size", "1920x1080"), at = arguments.Option("--at", "1.2");
  if (std::sscanf(size.c_str(), "%dx%d", &options.width, &options.height) != 2)
    throw tools::UsageError("--size needs 1920x1080");
  options.inset[0] = float(arguments.Number("--inset", 0));
  if (arguments.Count() != 2) throw tools::UsageError("A view and a file are needed");
  Window window(options);
  Open("Backdrop");
  ShowSample(arguments[0]);
  for (double t = 0; t < std::strtod(at.c_str(), nullptr); t += 1 / 60.) TheWorld().Step(1 / 60.), window.Draw();
  SavePng(window.Capture(), arguments[1]);
  return 0;
}

COMMAND(check, "check [views|layout] [NAME]",
        "plays every template and names what is wrong in it, and what a player couldn't read, reach or leave") {
  const std::string kind = arguments.Count() > 0 ? arguments[0] : "";
  const bool views = kind != "layout", layout = kind != "views", both = views && layout;
  const size_t next = both ? 0 : 1;
  const std::string only = arguments.Count() > next ? arguments[next] : "";
  std::string faults;
  const auto lines = [](const std::vector<std::string>& all) {
    return all.empty() ? "" : fmt::format("{}\n", fmt::join(all, "\n"));
  };
  if (both) {  // side by side
    ChildRun played([&] { return lines(CheckViews(only)); });
    const std::string seen = lines(CheckLayout(only));
    faults = played.Result() + seen;
  } else {
    faults = lines(views ? CheckViews(only) : CheckLayout(only));
  }
  fmt::print("{}", faults);
  return faults.empty() ? 0 : 1;
}
