#pragma once
#include <map>
#include <unordered_map>

#include "engine/bitmap.hpp"

struct FT_FaceRec_;

namespace engine {
struct Glyph {
  Bitmap bitmap;  // white, or in its own colours
  Vec offset;     // of its corner from the pen on the baseline
};

// One font in one size, with the letters that were used.
class FontSize {
 public:
  FontSize(FT_FaceRec_* face, int pixels, int outline) : face(face), pixels(pixels), outline(outline) {}
  bool Has(char32_t letter) const;
  bool IsColored() const;  // emojis
  const Glyph& Get(char32_t letter);
  float Advance(char32_t letter);
  float Kerning(char32_t before, char32_t letter);

 private:
  FT_FaceRec_* Face() const;  // in this size
  Glyph Draw(char32_t letter) const;
  FT_FaceRec_* face;  // shared by all sizes
  int pixels, outline;
  std::unordered_map<char32_t, Glyph> glyphs;
  std::unordered_map<char32_t, float> advances;
  std::unordered_map<uint64_t, float> kerning;
};

// The font asked for, or the first of the others that has the letter.
FontSize& FontFor(const std::string& name, int pixels, int outline, char32_t letter);
}
