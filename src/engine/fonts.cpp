#include "engine/fonts.hpp"

#include "base/log.hpp"
#include "engine/files.hpp"

namespace engine {
FontSize::FontSize(const std::string& file, int pixels, int outline) : pixels(pixels), outline(outline) {
  if (!TTF_WasInit()) TTF_Init();
  font = TTF_OpenFont(file.c_str(), pixels);
  if (!font) throw std::runtime_error(fmt::format("no font '{}': {}", file, TTF_GetError()));
  TTF_SetFontOutline(font, outline);
}
FontSize::~FontSize() {
  if (TTF_WasInit()) TTF_CloseFont(font);
}

static Bitmap Copied(const SDL_Surface& from) {
  Bitmap to(from.w, from.h);
  for (int y = 0; y < to.h; ++y)
    std::memcpy(&to.At(0, y), static_cast<const uint8_t*>(from.pixels) + y * from.pitch, size_t(to.w) * 4);
  return to;
}

const Glyph& FontSize::Get(char32_t letter) {
  auto [it, fresh] = glyphs.try_emplace(letter);
  Glyph& glyph = it->second;
  if (!fresh) return glyph;
  int advance = 0;
  TTF_GlyphMetrics32(font, letter, nullptr, nullptr, nullptr, nullptr, &advance);
  SDL_Surface* surface = TTF_RenderGlyph32_Blended(font, letter, {255, 255, 255, 255});
  if (!surface) return glyph;
  const float ascent = float(TTF_FontAscent(font) - 2 * outline);  // it counts the rim twice
  const float scale =                                              // colour fonts come in one size only
      TTF_FontHeight(font) > pixels * 2 || TTF_FontHeight(font) < pixels ? float(pixels) * 1.1f / float(surface->h) : 1;
  glyph.colored = scale != 1;
  glyph.bitmap = Shrunk(Copied(*surface), scale);
  glyph.advance = float(advance) * scale;
  glyph.offset = {-float(outline), -ascent * scale - float(outline)};
  if (glyph.colored) glyph.offset.y = -float(pixels) * .92f;
  SDL_FreeSurface(surface);
  return glyph;
}

float FontSize::Kerning(char32_t before, char32_t letter) {
  if (!before) return 0;
  auto [it, fresh] = kerning.try_emplace(uint64_t(before) << 32 | letter);
  if (fresh) it->second = float(TTF_GetFontKerningSizeGlyphs32(font, before, letter));
  return it->second;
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
      it->second = std::make_unique<FontSize>(file->second, pixels, outline);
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
