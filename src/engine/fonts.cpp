#include "engine/fonts.hpp"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_STROKER_H

#include "base/log.hpp"
#include "engine/files.hpp"

namespace engine {
static FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library fresh = nullptr;
    FT_Init_FreeType(&fresh);
    return fresh;
  }();
  return library;
}
// Nothing for a file that is damaged or holds no letters of ours.
static FT_Face FaceOf(const std::string& file) {
  static std::map<std::string, FT_Face> faces;
  auto [it, fresh] = faces.try_emplace(file);
  FT_Face& face = it->second;
  if (!fresh || FT_New_Face(Library(), file.c_str(), 0, &face)) return face;
  if (FT_IS_SCALABLE(face) || (FT_HAS_COLOR(face) && !FT_Select_Size(face, 0))) return face;
  FT_Done_Face(face);
  return face = nullptr;
}

FT_Face FontSize::Face() const {
  if (!IsColored() && face->size->metrics.y_ppem != pixels) FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels));
  return face;
}
bool FontSize::Has(char32_t letter) const { return FT_Get_Char_Index(face, letter) != 0; }
bool FontSize::IsColored() const { return !FT_IS_SCALABLE(face); }

static Bitmap Copied(const FT_Bitmap& from) {
  const bool isColored = from.pixel_mode == FT_PIXEL_MODE_BGRA;
  if (!isColored && from.pixel_mode != FT_PIXEL_MODE_GRAY) return {};
  Bitmap to(int(from.width), int(from.rows));
  for (int y = 0; y < to.h; ++y)
    for (int x = 0; x < to.w; ++x) {
      const uint8_t* at = from.buffer + y * from.pitch + x * (isColored ? 4 : 1);
      const uint32_t alpha = isColored ? at[3] : *at;
      uint32_t color = isColored ? 0 : 0xffffff;
      for (int i = 0; isColored && alpha && i < 3; ++i) color |= std::min(255u, at[i] * 255 / alpha) << (8 * i);
      to.At(x, y) = alpha << 24 | color;
    }
  return to;
}

Glyph FontSize::Draw(char32_t letter) const {
  if (FT_Load_Char(Face(), letter, IsColored() ? FT_LOAD_COLOR : FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return {};
  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(face->glyph, &glyph)) return {};
  if (outline && glyph->format == FT_GLYPH_FORMAT_OUTLINE) {
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(Library(), &stroker);
    FT_Stroker_Set(stroker, outline * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);  // filled: the letter itself hides the rest
    FT_Stroker_Done(stroker);
  }
  Glyph drawn;
  if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
    const auto* bitmap = reinterpret_cast<FT_BitmapGlyph>(glyph);
    drawn = {Copied(bitmap->bitmap), {float(bitmap->left), float(-bitmap->top)}};
  }
  FT_Done_Glyph(glyph);
  return drawn;
}

const Glyph& FontSize::Get(char32_t letter) {
  auto [it, fresh] = glyphs.try_emplace(letter);
  if (!fresh) return it->second;
  it->second = Draw(letter);
  if (IsColored()) {  // such fonts come in one size only
    Bitmap& bitmap = it->second.bitmap;
    bitmap = Shrunk(bitmap, float(pixels) * 1.1f / float(std::max(1, bitmap.h)));
    it->second.offset = {0, -float(pixels) * .92f};
  }
  return it->second;
}

float FontSize::Advance(char32_t letter) {
  auto [it, fresh] = advances.try_emplace(letter);
  if (!fresh) return it->second;
  FT_Fixed advance = 0;
  FT_Get_Advance(Face(), FT_Get_Char_Index(face, letter), FT_LOAD_NO_HINTING, &advance);
  const float strike = IsColored() ? float(pixels) * 1.1f / float(face->size->metrics.height >> 6) : 1;
  return it->second = std::round(float(advance) / 65536 * strike);
}

float FontSize::Kerning(char32_t before, char32_t letter) {
  if (!before) return 0;
  auto [it, fresh] = kerning.try_emplace(uint64_t(before) << 32 | letter);
  if (!fresh) return it->second;
  FT_Vector off{};
  FT_Get_Kerning(Face(), FT_Get_Char_Index(face, before), FT_Get_Char_Index(face, letter), FT_KERNING_DEFAULT, &off);
  return it->second = float(off.x) / 64;
}

// Fonts of the system and our own, by the name of their file.
static const std::map<std::string, std::string>& FontFiles() {
  static const auto files = [] {
    std::map<std::string, std::string> found;
    std::error_code none;
    const std::set<std::string> kinds{".ttf", ".otf", ".ttc"};
    for (const auto& folder : {std::filesystem::path("/usr/share/fonts"), AssetPath("fonts")})
      for (auto it = std::filesystem::recursive_directory_iterator(folder, none);
           !none && it != std::filesystem::end(it); ++it)
        if (kinds.contains(it->path().extension().string())) found[it->path().stem()] = it->path();
    return found;
  }();
  return files;
}

static FontSize* Opened(const std::string& name, int pixels, int outline) {
  static std::map<std::tuple<std::string, int, int>, std::unique_ptr<FontSize>> sizes;
  auto [it, fresh] = sizes.try_emplace({name, pixels, outline});
  if (fresh)
    if (const auto file = FontFiles().find(name); file != FontFiles().end())
      if (const FT_Face face = FaceOf(file->second)) it->second = std::make_unique<FontSize>(face, pixels, outline);
  return it->second.get();
}

FontSize& FontFor(const std::string& name, int pixels, int outline, char32_t letter) {
  constexpr char32_t kFirstEmoji = 0x1f000;
  if (auto* colored = letter >= kFirstEmoji ? Opened("NotoColorEmoji", pixels, 0) : nullptr;
      colored && colored->Has(letter))
    return *colored;
  FontSize* first = Opened(name, pixels, outline);
  if (first && first->Has(letter)) return *first;
  for (const char* other : {"Vollkorn-Black", "DejaVuSans-Bold", "NotoColorEmoji"})
    if (auto* font = Opened(other, pixels, std::string_view(other) == "NotoColorEmoji" ? 0 : outline);
        font && font->Has(letter))
      return *font;
  // Letters of a language that our fonts lack: whatever the system has, found once.
  static std::map<char32_t, std::string> found;
  auto [it, fresh] = found.try_emplace(letter);
  if (fresh)
    for (auto& [candidate, file] : FontFiles())
      if (auto* font = Opened(candidate, pixels, outline); font && font->Has(letter)) {
        it->second = candidate;
        break;
      }
  if (auto* font = it->second.empty() ? nullptr : Opened(it->second, pixels, outline)) return *font;
  if (first) return *first;
  if (auto* plain = Opened("DejaVuSans-Bold", pixels, outline)) return *plain;
  throw std::runtime_error("no font '" + name + "'");
}
}
