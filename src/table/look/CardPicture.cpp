#include "table/look/CardPicture.hpp"

#include "engine/material.hpp"
#include "engine/painter.hpp"
#include "engine/rows.hpp"
#include "engine/screen.hpp"
#include "engine/template.hpp"
#include "table/look/CardLights.hpp"

namespace cribbage {
using namespace engine;
REGISTER(CardPicture)

bool CardPicture::ShowsBack() const { return std::cos(Owner().yaw * 3.14159265f / 180) < -1e-4f; }

// Paper with a linen finish, lit from above, with its edge and its shadow.
class CardSheet {
 public:
  CardSheet(const std::string& card, Vec size, float scale, CardLook look, bool golden)
      : art(DrawArt(card, std::max(2, int(std::lround(size.x * scale))))),
        w(float(art.w)),
        h(float(art.h)),
        u(w / 236),
        radius(w * (card.starts_with("m-") ? 9.f / 70 : 17.f / 250)),
        look(look) {
    if (golden) tint = {1.02f, .86f, .5f};
    if (look == CardLook::Dimmed) tint = {tint.r * .60f, tint.g * .57f, tint.b * .52f};
  }
  Drawn Draw() const {
    const auto shade = [this](int line, std::span<uint32_t> row) {
      const float y = float(line) + .5f - margin;
      const Row down = threads.At(y * .07f), across = wefts.At(y * .85f);
      for (size_t i = 0; i < row.size(); ++i) row[i] = Pixel(x[int(i)], y, down[i] + across[i] - 1);
    };
    return {ShadedRows(x.count, int(h + 2 * margin), shade), {margin, margin}};
  }

 private:
  float Edge(float x, float y) const { return RoundBox(x - w / 2, y - h / 2, w / 2, h / 2, radius); }
  uint32_t Pixel(float x, float y, float linen) const {
    const bool isOn = x >= 0 && y >= 0 && x < w && y < h;
    const uint32_t c = isOn ? art.At(int(x), int(y)) : 0;
    if (c >> 24 == 255) return Packed(FaceAt(c, x, y, linen));
    Layers out;
    PaintBelow(out, x, y);
    if (isOn) out.Over(FaceAt(c, x, y, linen), float(c >> 24) / 255);
    return out.Out();
  }
  // Its shadow, and its edge or what it scores.
  void PaintBelow(Layers& out, float x, float y) const {
    const auto cover = [](float distance) { return std::clamp(.5f - distance, 0.f, 1.f); };
    const float thick = std::max(1.2f, 2.6f * u), below = Edge(x, y - thick);
    out.Over(Hex(0x0a0804), .46f * Soft(reach * .95f, -reach * .5f, Edge(x, y - reach * .42f)));
    out.Over(Hex(0x0a0804), .45f * Soft(4 * u + 1, -1, below));
    if (look == CardLook::Scored)
      out.Over(Hex(0xffd36e), cover(Edge(x, y) - 5 * u));
    else
      out.Over(Hex(0xa58f69), cover(below));
  }
  Tone FaceAt(uint32_t c, float x, float y, float linen) const {
    const float d = Edge(x, y), worn = d > -7 * u ? .05f * Soft(-7 * u, 0, d) : 0;
    const Tone tone = Hex(c) * (1.015f - .055f * y / h + .036f * linen - worn);
    return {tone.r * tint.r, tone.g * tint.g, tone.b * tint.b};
  }

  Bitmap art;
  float w, h, u, radius;
  CardLook look;
  Tone tint{1, 1, 1};
  float reach = std::max(10.f, (look == CardLook::Lifted ? 42.f : 26.f) * std::max(u, .5f));
  float margin = std::ceil(reach * 1.5f);
  Columns x{int(w + 2 * margin), .5f - margin, 1};
  CloudRows threads{x * .85f}, wefts{x * .07f + 90};
};

void CardPicture::DrawGlow(Painter& painter, Vec size) {
  painter.Computed(fmt::format("card glow {}", size.x),
                   [size](float scale) { return DrawHalo(size, scale, 0xff9414, 0xffc357); });
}
void CardPicture::DrawHint(Painter& painter, Vec size, float strength) {
  if (strength <= 0) return;
  if (strength < 1) painter.BeginGroup(strength);
  painter.Computed(fmt::format("card hint {}", size.x),
                   [size](float scale) { return DrawHalo(size, scale, 0xf6ffd8, 0xffffff); });
  if (strength < 1) painter.EndGroup();
}
// Seen from its edge a card is as thick as its paper, however narrow its picture.
static void DrawCardEdge(Painter& painter, Vec size, float narrow) {
  static const Surface paper{.top = {251, 241, 220, 255}, .bottom = {230, 211, 174, 255}};
  const float wide = 6 / std::max(narrow, .001f);
  painter.Shape({(size.x - wide) / 2, 0, wide, size.y}, paper);
}
static std::string KeyOf(const std::string& card, CardLook look, bool golden, float width) {
  return fmt::format("card {} {} {} {}", card, int(look), golden, width);
}
void CardPicture::DrawAhead(const std::string& card, bool golden, float scale) {
  constexpr Vec kSize{236, 330};
  ComputeAhead(KeyOf(card, CardLook::Plain, golden, kSize.x), scale * TheScreen().Zoom(),
               [=](float pixels) { return CardSheet(card, kSize, pixels, CardLook::Plain, golden).Draw(); });
}
void CardPicture::Draw(Painter& painter, Vec size) {
  const float narrow = std::abs(std::cos(Owner().yaw * 3.14159265f / 180));
  if (narrow * size.x < 6) return DrawCardEdge(painter, size, narrow);
  const std::string& shown = ShowsBack() ? back : card;
  if (shown.empty()) return;
  if (next) DrawGlow(painter, size);
  painter.Computed(KeyOf(shown, look, golden, size.x), [shown, size, look = look, golden = golden](float scale) {
    return CardSheet(shown, size, scale, look, golden).Draw();
  });
  if (glint > 0 && glint < 1) DrawGlint(painter, size, glint);
}
}
