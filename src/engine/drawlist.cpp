#include "engine/drawlist.hpp"

#include "engine/mixer.hpp"
#include "engine/screen.hpp"

namespace engine {
void DrawList::Restart() {
  commands.clear(), vertices.clear(), indices.clear(), groups.clear(), clips.clear();
  dropped = !sprites.NextFrame();
}
void DrawList::At(const Transform& toPixels, float a) { now = toPixels, alpha = std::clamp(a, 0.f, 1.f); }

Color DrawList::Faded(Color c) const {
  c.a = uint8_t(std::lround(float(c.a) * alpha));
  return c;
}

DrawCommand& DrawList::Add(DrawCommand::Kind kind, Box box) {
  DrawCommand& command = commands.emplace_back();
  command.kind = kind;
  command.corners[0] = now({box.x, box.y});
  command.corners[1] = now({box.x + box.w, box.y});
  command.corners[2] = now({box.x + box.w, box.y + box.h});
  command.corners[3] = now({box.x, box.y + box.h});
  return command;
}

void DrawList::Copy(const Sprite& sprite, Box box, Box part, Color tint) {
  DrawCommand& c = Add(DrawCommand::Copy, box);
  c.texture = sprite.texture.get();
  c.part = part;
  c.color = Faded(tint);
  const float w = float(c.texture->w) * part.w, h = float(c.texture->h) * part.h;
  const Vec from = c.corners[0], size = c.corners[2] - from;
  if (!now.Upright() || std::abs(size.x - w) >= 1.5f || std::abs(size.y - h) >= 1.5f) return;
  const float x = std::round(from.x), y = std::round(from.y), x1 = x + std::round(w),
              y1 = y + std::round(h);  // pixel on pixel
  c.corners[0] = {x, y}, c.corners[1] = {x1, y}, c.corners[2] = {x1, y1}, c.corners[3] = {x, y1};
}

float DrawList::Settled() const { return patient ? TheScreen().Zoom() : 0; }
Haste DrawList::HowSoon() const {
  constexpr float kFaint = .5f;
  if (!patient) return Haste::Now;
  const float seen = std::accumulate(groups.begin(), groups.end(), alpha, std::multiplies());
  return seen < kFaint ? Haste::None : Haste::UnlessAnother;
}

static Box Moved(Box box, Box by) { return {box.x + by.x, box.y + by.y, box.w, box.h}; }

void DrawList::Shape(Box box, const Surface& s) {
  if (box.w <= 0 || box.h <= 0) return;
  if (s.radius <= 0 && s.width <= 0 && s.shadow <= 0 && !s.glow.a && !s.line.a && s.grain.empty()) {
    DrawCommand& c = Add(DrawCommand::Fill, box);
    c.color = Faded(s.top), c.low = Faded(s.bottom);
    return;
  }
  const auto key = (Mixer() << 1 << s << box.w << box.h).sum;
  const Sprite* sprite = sprites.Get(key, now.Scale(), Settled(), HowSoon(), [&] {
    return [s, size = Vec{box.w, box.h}](float scale) { return DrawSurface(s, size, scale); };
  });
  if (sprite) Copy(*sprite, Moved(sprite->OwnBox(), box), {0, 0, 1, 1}, kWhite);
}

// The scale of a picture is its width in pixels.
const Sprite* DrawList::ArtFor(const std::string& art, float wide) {
  const float width = std::max(1.f, std::round(wide * now.Scale()));
  return sprites.Get((Mixer() << 2 << art).sum, width, wide * Settled(), HowSoon(), [&] {
    return [art](float pixels) { return Drawn{DrawArt(art, int(pixels)), {}}; };
  });
}
void DrawList::Picture(Box box, const std::string& art, Color tint) { Part(box, art, {0, 0, 1, 1}, tint); }
void DrawList::Part(Box box, const std::string& art, Box part, Color tint) {
  if (art.empty() || part.w <= 0 || part.h <= 0 || box.w <= 0) return;
  if (const Sprite* sprite = ArtFor(art, box.w / part.w)) Copy(*sprite, box, part, tint);
}

// Whatever is longer than a screen is drawn in pieces, as far as it is in sight.
bool DrawList::Text(Box box, const std::string& rich, const TextStyle& style, Color color, Align align) {
  constexpr float kPiece = 1000;
  const bool isLong = box.h > 2 * kPiece;
  const auto text = Mixer() << 3 << rich << style << color << int(align) << box.w << box.h;
  bool fits = true;
  for (float from = 0; from < (isLong ? box.h : 1); from += kPiece) {
    const float to = isLong ? from + kPiece : 1e9f, edge = 2 * style.size;
    if (isLong && !IsInSight({box.x, box.y + from - edge, box.w, kPiece + 2 * edge})) continue;
    const Sprite* sprite = sprites.Get((Mixer(text) << from).sum, now.Scale(), Settled(), Haste::Now, [&] {
      return [&](float scale) {
        fits = TextFits(rich, style, {box.w, box.h});
        return DrawText(rich, style, color, align, {box.w, box.h}, scale, isLong ? from : -1e9f, to);
      };
    });
    Copy(*sprite, Moved(sprite->OwnBox(), box), {0, 0, 1, 1}, kWhite);
  }
  return fits;
}
bool DrawList::IsInSight(Box box) const {
  if (clips.empty() || !now.Upright()) return true;
  const Vec low = now({box.x, box.y}), high = now({box.x + box.w, box.y + box.h});
  const PixelBox& clip = clips.back().clip;
  return high.y > float(clip.y) && low.y < float(clip.y + clip.h);
}

static uint64_t ComputedFamily(const std::string& key) { return (Mixer() << 4 << key).sum; }
void ComputeAhead(const std::string& key, float scale, std::function<Drawn(float scale)> draw) {
  DrawAhead(ComputedFamily(key), scale, std::move(draw));
}
void DrawList::Computed(const std::string& key, const std::function<Drawn(float scale)>& draw) {
  if (const Sprite* sprite = sprites.Get(ComputedFamily(key), now.Scale(), 0, HowSoon(), [&] { return draw; }))
    Copy(*sprite, sprite->OwnBox(), {0, 0, 1, 1}, kWhite);
}

void DrawList::Mesh(std::span<const Vertex> points, std::span<const int> triangles, const std::string& art,
                    float artWidth) {
  float left = 1e9f, right = -1e9f;
  for (auto& p : points) left = std::min(left, p.at.x), right = std::max(right, p.at.x);
  if (right <= left) return;
  const Sprite* sprite = art.empty() ? nullptr : ArtFor(art, artWidth > 0 ? artWidth : right - left);
  if (!sprite && !art.empty()) return;
  DrawCommand& c = Add(DrawCommand::Triangles);
  c.texture = sprite ? sprite->texture.get() : nullptr;
  c.vertices = int(vertices.size()), c.vertexCount = int(points.size());
  c.indices = int(indices.size()), c.indexCount = int(triangles.size());
  Mixer content;
  for (auto& p : points) {
    const Vertex& to = vertices.emplace_back(Vertex{now(p.at), Faded(p.color), p.art});
    content << to.at.x << to.at.y << to.color << to.art.x << to.art.y;
  }
  for (int i : triangles) content << i;
  indices.insert(indices.end(), triangles.begin(), triangles.end());
  c.content = content.sum;
}

static PixelBox Overlap(const PixelBox& a, const PixelBox& b) {
  const int x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  const int w = std::min(a.x + a.w, b.x + b.w) - x, h = std::min(a.y + a.h, b.y + b.h) - y;
  return w > 0 && h > 0 ? PixelBox{x, y, w, h} : PixelBox{-1, -1, 1, 1};  // nothing of the screen
}
void DrawList::PushClip(Box box, float softness) {
  DrawCommand& c = Add(DrawCommand::Clip, box);
  Vec low = c.corners[0], high = low;
  for (const Vec p : c.corners) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  const int x = int(std::lround(low.x)), y = int(std::lround(low.y));
  c.clip = {x, y, int(std::lround(high.x)) - x, int(std::lround(high.y)) - y};
  if (c.clip.w <= 0 || c.clip.h <= 0) c.clip = {-1, -1, 1, 1};
  if (!clips.empty()) c.clip = Overlap(c.clip, clips.back().clip);
  c.reach = std::round(softness * now.Scale());
  clips.push_back(c);
}
void DrawList::PopClip() {
  if (clips.back().reach > 0) commands.emplace_back(clips.back()).kind = DrawCommand::Soften;
  clips.pop_back();
  Add(DrawCommand::Clip).clip = clips.empty() ? PixelBox() : clips.back().clip;
}
void DrawList::BeginGroup(float a) {
  Add(DrawCommand::Begin);
  groups.push_back(std::clamp(a, 0.f, 1.f));
}
void DrawList::EndGroup() {
  alpha = groups.back();
  groups.pop_back();
  Add(DrawCommand::End).color = Faded(kWhite);
}
void DrawList::Distort(float reach, float phase) {
  DrawCommand& c = Add(DrawCommand::Waves);
  c.reach = reach * now.Scale(), c.phase = phase;
}
}
