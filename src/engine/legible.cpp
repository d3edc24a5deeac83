#include "engine/legible.hpp"

#include "engine/sketch.hpp"

namespace engine {
static float Light(uint32_t c) {
  const auto part = [c](int shift) {
    const float x = float(c >> shift & 255) / 255;
    return x * x;
  };
  return .21f * part(16) + .72f * part(8) + .07f * part(0);
}
// Whether an eye tells one from the other: by brightness, else by a strong difference in colour.
static bool Differ(uint32_t a, uint32_t b) {
  if (a == b) return false;
  const float x = Light(a) + .05f, y = Light(b) + .05f;
  int most = 0;
  for (int shift : {0, 8, 16}) most = std::max(most, std::abs(int(a >> shift & 255) - int(b >> shift & 255)));
  return std::max(x, y) / std::min(x, y) > 1.45f || most > 90;
}

// Around that point, because letters are rounded to whole pixels.
static bool DifferNear(const Bitmap& a, const Bitmap& b, int x, int y) {
  if (Differ(a.At(x, y), b.At(x, y))) return true;
  for (int v = std::max(0, y - 1); v <= std::min(a.h - 1, y + 1); ++v)
    for (int u = std::max(0, x - 1); u <= std::min(a.w - 1, x + 1); ++u)
      if (Differ(a.At(u, v), b.At(u, v))) return true;
  return false;
}

struct Letters {
  Drawn drawn;
  float scale;
  Transform toPixels;
};
static Letters Draw(const Label& label) {
  const Transform toPixels = Transform{{TheScreen().Zoom(), 0}, {0, TheScreen().Zoom()}, {}} * label.Owner().ToScreen();
  const float scale = toPixels.Scale();
  const auto& style = label.Style();
  const Color color = label.color.a ? label.color : style.color;
  return {DrawText(label.text, style, color, label.align, label.Owner().Size(), scale), scale, toPixels};
}

// Pixels of some letters side by side: all, those that would stand out, and those that do.
struct Part {
  int ink = 0, clear = 0, seen = 0;
  void operator+=(const Part& other) { ink += other.ink, clear += other.clear, seen += other.seen; }
};

static void Compare(const Letters& letters, const Bitmap& with, const Bitmap& without, float size, Writing& out) {
  const auto& [bitmap, corner] = letters.drawn;
  const size_t wide = size_t(std::max(6.f, size * letters.scale));
  std::vector<Part> parts(size_t(bitmap.w) / wide + 1);
  Vec low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (int y = 0; y < bitmap.h; ++y)
    for (int x = 0; x < bitmap.w; ++x) {
      const uint32_t letter = bitmap.At(x, y);
      if (letter >> 24 < 160) continue;
      const Vec at = letters.toPixels((Vec{float(x), float(y)} - corner) * (1 / letters.scale));
      low = {std::min(low.x, at.x), std::min(low.y, at.y)};
      high = {std::max(high.x, at.x), std::max(high.y, at.y)};
      const int px = int(std::lround(at.x)), py = int(std::lround(at.y));
      if (px < 0 || py < 0 || px >= with.w || py >= with.h) continue;
      const uint32_t below = without.At(px, py);
      parts[size_t(x) / wide] += {1, Differ(letter, below), DifferNear(with, without, px, py)};
    }
  Part all;
  for (auto& part : parts) all += part;
  if (!all.ink) return;
  const float zoom = TheScreen().Zoom();
  out.box = {low.x / zoom, low.y / zoom, (high.x - low.x) / zoom, (high.y - low.y) / zoom};
  out.clear = float(all.clear) / float(all.ink);
  out.seen = float(all.seen) / float(all.ink);
  const auto inked = [&](const Part& part) { return part.ink * int(parts.size()) * 3 > all.ink; };
  const auto hidden = [&](const Part& part) { return inked(part) && part.seen * 5 < part.clear; };
  out.hidden = float(std::count_if(parts.begin(), parts.end(), hidden)) /
               float(std::max<long>(1, std::count_if(parts.begin(), parts.end(), inked)));
}

std::vector<Writing> Read(Sketch& sketch, const std::vector<Label*>& labels) {
  std::vector<Writing> all;
  if (labels.empty()) return all;
  const Bitmap with = sketch.Draw();
  std::vector<Rich> texts;
  for (auto* label : labels) texts.push_back(std::exchange(label->text, {}));
  const Bitmap without = sketch.Draw();
  for (size_t i = 0; i < labels.size(); ++i) labels[i]->text = std::move(texts[i]);
  for (auto* label : labels) {
    const Letters letters = Draw(*label);
    Compare(letters, with, without, label->Style().size, all.emplace_back(Writing{label}));
  }
  return all;
}
}
