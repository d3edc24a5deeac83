#pragma once
#include <SDL_ttf.h>

#include <map>
#include <unordered_map>

#include "engine/bitmap.hpp"

namespace engine {
struct Glyph {
  Bitmap bitmap;         // white, or in its own colours
  bool colored = false;  // an emoji
  Vec offset;            // of its corner from the pen on the baseline
  float advance = 0;
};

// One font in one size, with the letters that were used.
class FontSize {
 public:
  FontSize(const std::string& file, int pixels, int outline);
  ~FontSize();
  FontSize(const FontSize&) = delete;
  bool Has(char32_t letter) const { return TTF_GlyphIsProvided32(font, letter); }
  const Glyph& Get(char32_t letter);
  float Kerning(char32_t before, char32_t letter);

 private:
  TTF_Font* font;
  int pixels, outline;
  std::unordered_map<char32_t, Glyph> glyphs;
  std::unordered_map<uint64_t, float> kerning;
};

// The font asked for, or the first of the others that has the letter.
FontSize& FontFor(const std::string& name, int pixels, int outline, char32_t letter);
}
