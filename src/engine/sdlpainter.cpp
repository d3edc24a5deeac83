#include "engine/sdlpainter.hpp"

#include "base/log.hpp"

namespace engine {
// One number for what a drawing is made of.
class Mixer {
 public:
  template <class T>
  Mixer& operator<<(const T& value) {
    if constexpr (std::is_convertible_v<const T&, std::string_view>)
      Add(std::hash<std::string_view>()(value));
    else
      Add(std::hash<T>()(value));
    return *this;
  }
  uint64_t sum = 0x9e3779b97f4a7c15u;

 private:
  void Add(uint64_t x) { sum = (sum ^ x) * 0xff51afd7ed558ccdu, sum ^= sum >> 32; }
};

static bool IsWhole(const SDL_Rect& clip) { return !clip.x && !clip.y && !clip.w && !clip.h; }

SdlPainter::SdlPainter(SDL_Renderer* renderer) : renderer(renderer), sprites(renderer) {}
SdlPainter::~SdlPainter() {
  for (auto* target : targets) SDL_DestroyTexture(target);
  if (layerPicture) SDL_DestroyTexture(layerPicture);
}

void SdlPainter::Begin() {
  commands.clear(), vertices.clear(), indices.clear(), clips.clear();
  sprites.NextFrame();
  if (std::exchange(generation, sprites.generation) != sprites.generation) shown.clear(), layer.clear();
}
void SdlPainter::At(const Transform& toPixels, float a) { now = toPixels, alpha = a; }

SdlPainter::Command& SdlPainter::Add(Command::Kind kind) {
  Command& command = commands.emplace_back();
  std::memset(static_cast<void*>(&command), 0, sizeof command);  // compared byte by byte
  command.kind = kind;
  return command;
}

static SDL_Color Ink(Color c, float alpha) {
  return {c.r, c.g, c.b, uint8_t(std::lround(float(c.a) * std::clamp(alpha, 0.f, 1.f)))};
}

void SdlPainter::Copy(const Sprite& sprite, Box box, Box part, Color tint) {
  Command& c = Add(Command::Copy);
  c.texture = sprite.texture;
  c.part = {part.x, part.y, part.w, part.h};
  c.color = Ink(tint, alpha);
  c.pixelsWide = float(sprite.w), c.pixelsHigh = float(sprite.h);
  Vec at[4] = {now({box.x, box.y}), now({box.x + box.w, box.y}), now({box.x + box.w, box.y + box.h}),
               now({box.x, box.y + box.h})};
  const float w = at[2].x - at[0].x, h = at[2].y - at[0].y;
  const float ownWidth = float(sprite.w) * part.w, ownHeight = float(sprite.h) * part.h;
  if (now.Upright() && std::abs(w - ownWidth) < 1.5f && std::abs(h - ownHeight) < 1.5f) {  // pixel on pixel
    const float x = std::round(at[0].x), y = std::round(at[0].y);
    at[0] = {x, y}, at[1] = {x + ownWidth, y}, at[2] = {x + ownWidth, y + ownHeight}, at[3] = {x, y + ownHeight};
  }
  for (int i = 0; i < 4; ++i) c.corners[i] = {at[i].x, at[i].y};
}

static Box OwnBox(const Sprite& sprite) {
  const float k = 1 / sprite.scale;
  return {-sprite.corner.x * k, -sprite.corner.y * k, float(sprite.w) * k, float(sprite.h) * k};
}
static Box Moved(Box box, Box by) { return {box.x + by.x, box.y + by.y, box.w, box.h}; }

void SdlPainter::Shape(Box box, const Surface& surface) {
  if (box.w <= 0 || box.h <= 0) return;
  const bool flat = surface.radius <= 0 && surface.width <= 0 && surface.shadow <= 0 && !surface.glow.a &&
                    !surface.line.a && surface.grain.empty();
  if (flat) {
    const Vertex corners[] = {{{box.x, box.y}, surface.top, {}},
                              {{box.x + box.w, box.y}, surface.top, {}},
                              {{box.x + box.w, box.y + box.h}, surface.bottom, {}},
                              {{box.x, box.y + box.h}, surface.bottom, {}}};
    const int triangles[] = {0, 1, 2, 0, 2, 3};
    return Mesh(corners, triangles, {});
  }
  const auto key = (Mixer() << 1 << &surface << box.w << box.h).sum;
  const Sprite& sprite = sprites.Get(key, now.Scale(), [&](float scale) {
    return DrawSurface(surface, {box.w, box.h}, scale);
  });
  Copy(sprite, Moved(OwnBox(sprite), box), {0, 0, 1, 1}, kWhite);
}

const Sprite& SdlPainter::ArtFor(const std::string& art, float wide) {
  return sprites.Get((Mixer() << 2 << art << wide).sum, now.Scale(), [&](float scale) {
    return Drawn{DrawArt(art, std::max(1, int(std::lround(wide * scale)))), {}};
  });
}
void SdlPainter::Picture(Box box, const std::string& art, Color tint) { Part(box, art, {0, 0, 1, 1}, tint); }
void SdlPainter::Part(Box box, const std::string& art, Box part, Color tint) {
  if (art.empty() || part.w <= 0 || part.h <= 0) return;
  Copy(ArtFor(art, box.w / part.w), box, part, tint);
}

bool SdlPainter::Text(Box box, const std::string& rich, const TextStyle& style, Color color, Align align) {
  const auto ink = uint32_t(color.r) << 24 | uint32_t(color.g) << 16 | uint32_t(color.b) << 8 | color.a;
  const auto key = (Mixer() << 3 << rich << &style << ink << int(align) << box.w << box.h).sum;
  bool fits = true;
  const Sprite& sprite = sprites.Get(key, now.Scale(), [&](float scale) {
    fits = TextFits(rich, style, {box.w, box.h});
    return DrawText(rich, style, color, align, {box.w, box.h}, scale);
  });
  Copy(sprite, Moved(OwnBox(sprite), box), {0, 0, 1, 1}, kWhite);
  return fits;
}

void SdlPainter::Mesh(std::span<const Vertex> points, std::span<const int> triangles, const std::string& art) {
  float left = 1e9f, right = -1e9f;
  for (auto& p : points) left = std::min(left, p.at.x), right = std::max(right, p.at.x);
  SDL_Texture* texture = art.empty() || right <= left ? nullptr : ArtFor(art, right - left).texture;
  Command& c = Add(Command::Mesh);
  c.texture = texture;
  c.first = int(vertices.size()), c.count = int(points.size());
  c.triangles = int(triangles.size());
  c.clip.x = int(indices.size());
  Mixer content;
  for (auto& p : points) {
    const Vec at = now(p.at);
    // SDL draws nothing of a batch in which one coordinate leaves 0..1 by a hair.
    vertices.push_back(
        {{at.x, at.y}, Ink(p.color, alpha), {std::clamp(p.art.x, 0.f, 1.f), std::clamp(p.art.y, 0.f, 1.f)}});
    content << at.x << at.y << p.art.x << p.art.y
            << (uint32_t(p.color.r) << 24 | uint32_t(p.color.g) << 16 | uint32_t(p.color.b) << 8 | p.color.a);
  }
  indices.insert(indices.end(), triangles.begin(), triangles.end());
  c.content = (content << alpha).sum;
}

void SdlPainter::Computed(const std::string& key, const std::function<Drawn(float scale)>& draw) {
  const Sprite& sprite = sprites.Get((Mixer() << 4 << key).sum, now.Scale(), draw);
  Copy(sprite, OwnBox(sprite), {0, 0, 1, 1}, kWhite);
}

void SdlPainter::PushClip(Box box) {
  const Vec corners[] = {now({box.x, box.y}), now({box.x + box.w, box.y}), now({box.x, box.y + box.h}),
                         now({box.x + box.w, box.y + box.h})};
  float x0 = 1e9f, y0 = 1e9f, x1 = -1e9f, y1 = -1e9f;
  for (auto& c : corners)
    x0 = std::min(x0, c.x), y0 = std::min(y0, c.y), x1 = std::max(x1, c.x), y1 = std::max(y1, c.y);
  SDL_Rect rect{int(std::lround(x0)), int(std::lround(y0)), int(std::lround(x1 - x0)), int(std::lround(y1 - y0))};
  if (!clips.empty() && !SDL_IntersectRect(&rect, &clips.back(), &rect)) rect = {-9, -9, 1, 1};
  clips.push_back(rect);
  Add(Command::Clip).clip = rect;
}
void SdlPainter::PopClip() {
  clips.pop_back();
  Add(Command::Clip).clip = clips.empty() ? SDL_Rect{} : clips.back();
}
void SdlPainter::BeginGroup() { Add(Command::Begin); }
void SdlPainter::EndGroup(float a) { Add(Command::End).color = Ink(kWhite, a); }

void SdlPainter::RunCopy(const Command& c) {
  SDL_SetTextureColorMod(c.texture, c.color.r, c.color.g, c.color.b);
  SDL_SetTextureAlphaMod(c.texture, c.color.a);
  const auto& p = c.corners;
  if (p[0].y == p[1].y && p[0].x == p[3].x && p[1].x > p[0].x && p[3].y > p[0].y) {
    const SDL_FRect to{p[0].x, p[0].y, p[1].x - p[0].x, p[3].y - p[0].y};
    const SDL_Rect from{int(std::lround(c.part.x * c.pixelsWide)), int(std::lround(c.part.y * c.pixelsHigh)),
                        std::max(1, int(std::lround(c.part.w * c.pixelsWide))),
                        std::max(1, int(std::lround(c.part.h * c.pixelsHigh)))};
    SDL_RenderCopyF(renderer, c.texture, &from, &to);
    return;
  }
  const float u0 = c.part.x, v0 = c.part.y, u1 = std::min(1.f, u0 + c.part.w), v1 = std::min(1.f, v0 + c.part.h);
  const SDL_Vertex corners[] = {
      {p[0], c.color, {u0, v0}}, {p[1], c.color, {u1, v0}}, {p[2], c.color, {u1, v1}}, {p[3], c.color, {u0, v1}}};
  const int triangles[] = {0, 1, 2, 0, 2, 3};
  SDL_SetTextureColorMod(c.texture, 255, 255, 255);
  SDL_SetTextureAlphaMod(c.texture, 255);
  if (SDL_RenderGeometry(renderer, c.texture, corners, 4, triangles, 6)) LogError("drawing: {}", SDL_GetError());
}
void SdlPainter::RunMesh(const Command& c) {
  SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_BLEND);
  if (c.texture) SDL_SetTextureColorMod(c.texture, 255, 255, 255), SDL_SetTextureAlphaMod(c.texture, 255);
  if (SDL_RenderGeometry(renderer, c.texture, &vertices[size_t(c.first)], c.count, &indices[size_t(c.clip.x)],
                         c.triangles))
    LogError("drawing: {}", SDL_GetError());
}

SDL_Texture* SdlPainter::Target(size_t level) {
  while (targets.size() <= level)
    targets.push_back(SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, width, height));
  return targets[level];
}
void SdlPainter::SwitchTo(SDL_Texture* target) {
  SDL_SetRenderTarget(renderer, target);
  SDL_RenderSetClipRect(renderer, IsWhole(clip) ? nullptr : &clip);
}

void SdlPainter::Run(const std::vector<Command>& list, size_t from, size_t to) {
  for (size_t i = from; i < to; ++i) {
    const Command& c = list[i];
    switch (c.kind) {
      case Command::Copy: RunCopy(c); break;
      case Command::Mesh: RunMesh(c); break;
      case Command::Clip:
        clip = c.clip;
        SDL_RenderSetClipRect(renderer, IsWhole(clip) ? nullptr : &clip);
        break;
      // A group is drawn over a copy of what lies below it; that picture is then faded in over the first.
      case Command::Begin: {
        SDL_Texture* below = Target(depth++);
        SDL_SetTextureBlendMode(below, SDL_BLENDMODE_NONE);
        SDL_SetTextureAlphaMod(below, 255);
        SwitchTo(Target(depth));
        SDL_RenderCopy(renderer, below, nullptr, nullptr);
        break;
      }
      case Command::End: {
        SDL_Texture* group = Target(depth--);
        SDL_SetTextureBlendMode(group, SDL_BLENDMODE_BLEND);
        SDL_SetTextureAlphaMod(group, c.color.a);
        SwitchTo(Target(depth));
        SDL_RenderCopy(renderer, group, nullptr, nullptr);
        break;
      }
    }
  }
}

// How many commands from the first one are the same as in the last frame, outside of groups and clips.
size_t SdlPainter::RestingPart() const {
  size_t end = 0;
  int groups = 0;
  bool clipped = false;
  for (size_t i = 0; i < commands.size() && i < shown.size() && commands[i] == shown[i]; ++i) {
    const Command& c = commands[i];
    if (c.kind == Command::Begin) ++groups;
    if (c.kind == Command::End) --groups;
    if (c.kind == Command::Clip) clipped = !IsWhole(c.clip);
    if (!groups && !clipped) end = i + 1;
  }
  return end;
}

void SdlPainter::KeepLayer(size_t count) {
  if (!layerPicture)
    layerPicture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, width, height);
  SDL_SetTextureBlendMode(layerPicture, SDL_BLENDMODE_NONE);
  SDL_Texture* before = SDL_GetRenderTarget(renderer);
  SDL_SetRenderTarget(renderer, layerPicture);
  SDL_RenderCopy(renderer, Target(0), nullptr, nullptr);
  SDL_SetRenderTarget(renderer, before);
  layer.assign(commands.begin(), commands.begin() + std::ptrdiff_t(count));
}

bool SdlPainter::Show() {
  int w = 0, h = 0;
  SDL_GetRendererOutputSize(renderer, &w, &h);
  if (w != width || h != height) {
    width = w, height = h;
    for (auto* target : targets) SDL_DestroyTexture(target);
    if (layerPicture) SDL_DestroyTexture(std::exchange(layerPicture, nullptr));
    targets.clear(), layer.clear(), shown.clear();
  }
  const size_t same = RestingPart();
  if (same == commands.size() && commands.size() == shown.size() && !shown.empty()) return false;

  constexpr size_t kWorthKeeping = 12;
  rested = same == resting ? rested + 1 : 0;
  resting = same;
  const bool kept =
      !layer.empty() && layer.size() <= commands.size() && std::equal(layer.begin(), layer.end(), commands.begin());
  const bool better = rested > 2 && same >= kWorthKeeping && (!kept || same > layer.size() + kWorthKeeping);

  SDL_Texture* canvas = Target(0);
  depth = 0, clip = {};
  SwitchTo(canvas);
  size_t from = 0;
  if (kept && !better) {
    SDL_RenderCopy(renderer, layerPicture, nullptr, nullptr);
    from = layer.size();
  } else {
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    SDL_RenderClear(renderer);
  }
  if (better) {
    Run(commands, 0, same);
    KeepLayer(same);
    from = same;
  }
  Run(commands, from, commands.size());
  clip = {};
  SwitchTo(nullptr);
  SDL_SetTextureBlendMode(canvas, SDL_BLENDMODE_NONE);
  SDL_SetTextureAlphaMod(canvas, 255);
  SDL_RenderCopy(renderer, canvas, nullptr, nullptr);
  shown = commands;
  return true;
}
}
