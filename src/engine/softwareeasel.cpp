#include <sys/mman.h>

#include "engine/brush.hpp"
#include "engine/easel.hpp"
#include "engine/parallel.hpp"
#include "engine/task.hpp"

namespace engine {
struct HandTexture : Texture {
  std::shared_ptr<const Drawn> drawn;
};

// All at once while the first picture is painted; one by one, when it is copied there, they take longer than painting.
static void GetPages(void* memory, size_t bytes) {
  constexpr uintptr_t kPage = 4096;
  const auto from = (reinterpret_cast<uintptr_t>(memory) + kPage - 1) / kPage * kPage;
  madvise(reinterpret_cast<void*>(from), bytes / kPage * kPage - kPage, MADV_POPULATE_WRITE);
}

// Paints with the processor, in strips that several cores share.
class SoftwareEasel : public Easel {
 public:
  explicit SoftwareEasel(SDL_Window* window) : window(window) {
    if (const SDL_Surface* surface = SDL_GetWindowSurface(window))
      RunOnWorker([surface = *surface] { GetPages(surface.pixels, size_t(surface.pitch) * size_t(surface.h)); });
  }
  explicit SoftwareEasel(PixelBox size) : size(size) {}
  std::string Name() const override { return "software"; }
  PixelBox Size() const override {
    if (!window) return size;
    const SDL_Surface* surface = SDL_GetWindowSurface(window);
    return surface ? PixelBox{0, 0, surface->w, surface->h} : PixelBox{};
  }
  std::unique_ptr<Texture> Upload(std::shared_ptr<const Drawn> drawn) override {
    auto texture = std::make_unique<HandTexture>();
    const Bitmap& bitmap = drawn->bitmap;
    texture->w = bitmap.w, texture->h = bitmap.h;
    texture->opaque = std::ranges::all_of(bitmap.pixels, [](uint32_t c) { return c >> 24 == 255; });
    texture->drawn = std::move(drawn);
    return texture;
  }
  Bitmap Capture() override { return levels[0]; }

 protected:
  void Start() override {
    Prepare();
    std::fill(levels[0].pixels.begin(), levels[0].pixels.end(), 0xff000000u);
  }
  void ShowLayer() override {
    Prepare();
    levels[0].pixels = layer.pixels;
  }
  void KeepLayer() override { layer = levels[0]; }
  void Run(const DrawList& list, size_t from, size_t to) override;
  void Present() override;

 private:
  void Prepare();
  void MeasureGroups(const DrawList& list, size_t from, size_t to);
  void RunStrip(const DrawList& list, size_t from, size_t to, int top, int bottom);
  SDL_Window* window = nullptr;
  PixelBox size;                 // without a window
  std::vector<Bitmap> levels;    // one on top of the other for groups that fade
  std::vector<PixelBox> groups;  // what they cover, in the order of their beginnings
  Bitmap layer, below;           // below: what a soft edge lets through
};

void SoftwareEasel::Prepare() {
  const PixelBox size = Size();
  if (levels.empty() || levels[0].w != size.w || levels[0].h != size.h) {
    levels.clear();
    levels.push_back(Bitmap::ToBeFilled(size.w, size.h));
    below = Bitmap::ToBeFilled(size.w, size.h);
  }
}

static PixelBox CoveredBy(const DrawList& list, const DrawCommand& c) {
  Vec low = c.corners[0], high = low;
  const auto add = [&](Vec at) {
    low = {std::min(low.x, at.x), std::min(low.y, at.y)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y)};
  };
  for (const Vec corner : c.corners) add(corner);
  if (c.kind == DrawCommand::Triangles) {
    low = high = list.vertices[size_t(c.vertices)].at;
    for (int i = 0; i < c.vertexCount; ++i) add(list.vertices[size_t(c.vertices + i)].at);
  }
  constexpr int kEdge = 2;  // what smooth edges reach beyond
  const int x = int(std::floor(low.x)) - kEdge, y = int(std::floor(low.y)) - kEdge;
  return {x, y, int(std::ceil(high.x)) + kEdge - x, int(std::ceil(high.y)) + kEdge - y};
}
static void Grow(PixelBox& box, const PixelBox& by) {
  if (by.w <= 0) return;
  if (box.w <= 0) return void(box = by);
  const int right = std::max(box.x + box.w, by.x + by.w), bottom = std::max(box.y + box.h, by.y + by.h);
  box.x = std::min(box.x, by.x), box.y = std::min(box.y, by.y);
  box.w = right - box.x, box.h = bottom - box.y;
}
// A group that fades is seldom larger than a dialog: the rest of the picture needn't be copied for it.
void SoftwareEasel::MeasureGroups(const DrawList& list, size_t from, size_t to) {
  groups.clear();
  std::vector<size_t> open;
  size_t deepest = 0;
  for (size_t i = from; i < to; ++i) {
    const DrawCommand& c = list.commands[i];
    if (c.kind == DrawCommand::Begin) {
      open.push_back(groups.size());
      groups.emplace_back();
      deepest = std::max(deepest, open.size());
    } else if (c.kind == DrawCommand::End) {
      const PixelBox inner = groups[open.back()];
      open.pop_back();
      if (!open.empty()) Grow(groups[open.back()], inner);
    } else if (!open.empty() && c.kind != DrawCommand::Clip && c.kind != DrawCommand::Soften) {
      Grow(groups[open.back()],
           c.kind == DrawCommand::Waves ? PixelBox{0, 0, levels[0].w, levels[0].h} : CoveredBy(list, c));
    }
  }
  while (levels.size() <= deepest) levels.push_back(Bitmap::ToBeFilled(levels[0].w, levels[0].h));
}

void SoftwareEasel::Run(const DrawList& list, size_t from, size_t to) {
  MeasureGroups(list, from, to);
  constexpr int kStrip = 40;
  const int height = levels[0].h;
  InParallel((height + kStrip - 1) / kStrip,
             [&](int n) { RunStrip(list, from, to, n * kStrip, std::min(height, (n + 1) * kStrip)); });
}

void SoftwareEasel::RunStrip(const DrawList& list, size_t from, size_t to, int top, int bottom) {
  size_t group = 0;
  std::vector<size_t> open;
  Brush brush(levels[0], {0, top, levels[0].w, bottom - top});
  for (size_t i = from; i < to; ++i) {
    const DrawCommand& c = list.commands[i];
    switch (c.kind) {
      case DrawCommand::Copy: brush.Copy(static_cast<const HandTexture*>(c.texture)->drawn->bitmap, c); break;
      case DrawCommand::Fill: brush.Fill(c); break;
      case DrawCommand::Triangles:
        brush.Triangles(list, c, c.texture ? &static_cast<const HandTexture*>(c.texture)->drawn->bitmap : nullptr);
        break;
      case DrawCommand::Waves: brush.Bend(c); break;
      case DrawCommand::Clip:
        brush.Clip(c.clip);
        if (c.reach > 0) brush.CopyTo(below, c.SoftEdge());
        break;
      case DrawCommand::Soften: brush.Soften(below, c.SoftEdge()); break;
      case DrawCommand::Begin:
        open.push_back(group++);
        brush.CopyTo(levels[open.size()], groups[open.back()]);
        brush.Use(levels[open.size()]);
        break;
      case DrawCommand::End:
        brush.FadeOnto(levels[open.size() - 1], c.color.a, groups[open.back()]);
        open.pop_back();
        brush.Use(levels[open.size()]);
        break;
    }
  }
}

void SoftwareEasel::Present() {
  SDL_Surface* surface = window ? SDL_GetWindowSurface(window) : nullptr;
  if (!surface) return;
  const Bitmap& picture = levels[0];
  for (int y = 0; y < std::min(picture.h, surface->h); ++y)
    std::memcpy(static_cast<uint8_t*>(surface->pixels) + y * surface->pitch,
                &picture.pixels[size_t(y) * size_t(picture.w)], size_t(std::min(picture.w, surface->w)) * 4);
  SDL_UpdateWindowSurface(window);
}

std::unique_ptr<Easel> MakeSoftwareEasel(SDL_Window* window) { return std::make_unique<SoftwareEasel>(window); }
std::unique_ptr<Easel> MakeSoftwareEasel(PixelBox size) { return std::make_unique<SoftwareEasel>(size); }
}
