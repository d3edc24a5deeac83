#include "engine/bitmap.hpp"
#include "engine/blueprint.hpp"
#include "engine/childrun.hpp"
#include "engine/layoutcheck.hpp"
#include "engine/window.hpp"
#include "engine/world.hpp"
#include "tools/command.hpp"
#include "tools/page.hpp"

using namespace engine;
using tools::kCaption;

constexpr int kRowHeight = 270, kGap = 6, kRowsAPage = 8;

// Averages the pixels that fall together.
static Bitmap Smaller(const Bitmap& from, int height) {
  Bitmap to(from.w * height / from.h, height);
  for (int y = 0; y < to.h; ++y)
    for (int x = 0; x < to.w; ++x) {
      const int x0 = x * from.w / to.w, x1 = std::max(x0 + 1, (x + 1) * from.w / to.w);
      const int y0 = y * from.h / to.h, y1 = std::max(y0 + 1, (y + 1) * from.h / to.h);
      std::array<uint32_t, 3> sum{};
      for (int v = y0; v < y1; ++v)
        for (int u = x0; u < x1; ++u)
          for (size_t c = 0; c < 3; ++c) sum[c] += from.At(u, v) >> (8 * c) & 255;
      const auto count = uint32_t((x1 - x0) * (y1 - y0));
      to.At(x, y) = 0xff000000 | sum[2] / count << 16 | sum[1] / count << 8 | sum[0] / count;
    }
  return to;
}

static Bitmap PictureOf(const std::string& view, const Device& device, double seconds) {
  Window window(
      {.width = device.width, .height = device.height, .inset = device.inset, .hidden = true, .driver = "software"});
  Open("Backdrop");
  ShowSample(view);
  for (double t = 0; t < seconds; t += .05) TheWorld().Step(.05);
  window.Draw();
  return Smaller(window.Capture(), kRowHeight);
}

static void Paste(Bitmap& page, const char* pixels, int width, int left, int top) {
  for (int y = 0; y < kRowHeight; ++y)
    std::memcpy(&page.At(left, top + y), pixels + size_t(y) * size_t(width) * 4, size_t(width) * 4);
}
COMMAND(sheet, "sheet OUT.png [PART OF A NAME] [--at SECONDS]",
        "draws every template on the three screens, eight to a page: OUT-1.png ...") {
  const double seconds = std::strtod(arguments.Option("--at", "1.2").c_str(), nullptr);
  if (arguments.Count() < 1) throw tools::UsageError("A file is needed");
  std::vector<std::string> views = ViewNames();
  std::erase_if(views, [&](auto& view) {
    return Load(view).part || (arguments.Count() > 1 && view.find(arguments[1]) == view.npos);
  });
  int width = -kGap;
  for (auto& device : kDevices) width += kRowHeight * device.width / device.height + kGap;

  for (size_t first = 0; first < views.size(); first += kRowsAPage) {
    const size_t rows = std::min<size_t>(kRowsAPage, views.size() - first);
    std::vector<std::unique_ptr<ChildRun>> runs;
    for (size_t row = 0; row < rows; ++row)
      for (auto& device : kDevices)
        runs.push_back(std::make_unique<ChildRun>([&, view = views[first + row]] {
          const auto picture = PictureOf(view, device, seconds);
          return std::string(reinterpret_cast<const char*>(picture.pixels.data()), picture.pixels.size() * 4);
        }));
    Bitmap page(width, int(rows) * (kRowHeight + kCaption), 0xff202020);
    for (size_t i = 0, left = 0; i < runs.size(); ++i) {
      if (i % std::size(kDevices) == 0) left = 0;
      const int top = int(i / std::size(kDevices)) * (kRowHeight + kCaption);
      if (left == 0) tools::Write(page, views[first + i / std::size(kDevices)], 0, top);
      const auto& device = kDevices[i % std::size(kDevices)];
      const int wide = device.width * kRowHeight / device.height;
      try {
        Paste(page, runs[i]->Result().data(), wide, int(left), top + kCaption);
      } catch (const std::exception& error) {
        fmt::print("{} on {}: {}\n", views[first + i / std::size(kDevices)], device.name, error.what());
      }
      left += size_t(wide + kGap);
    }
    const auto number = first / kRowsAPage + 1;
    const std::string file = arguments[0].substr(0, arguments[0].rfind('.')) + fmt::format("-{}.png", number);
    SavePng(page, file);
    fmt::print("{}\n", file);
  }
  return 0;
}
