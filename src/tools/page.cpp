#include "tools/page.hpp"

namespace tools {
using namespace engine;

void Paste(Bitmap& page, const Bitmap& picture, int left, int top) {
  for (int y = 0; y < std::min(picture.h, page.h - top); ++y)
    for (int x = 0; x < std::min(picture.w, page.w - left); ++x) page.At(left + x, top + y) = picture.At(x, y);
}
void Write(Bitmap& page, const std::string& text, int left, int top, int width) {
  const auto& style = TheTheme().texts.at("small");
  const auto drawn = DrawText(text, style, TheTheme().colors.at("ivory"), Align::Left, {1200, kCaption}, 1);
  const auto& [letters, corner] = drawn;
  const int above = std::max(0, -int(corner.y));  // where no letter reaches
  for (int y = above; y < std::min(letters.h - int(corner.y), kCaption); ++y)
    for (int x = 0; x < std::min({letters.w, width, page.w - left}); ++x)
      if (const uint32_t pixel = letters.At(x, y + int(corner.y)); pixel >> 24 > 100)
        page.At(left + x, top + y) = pixel | 0xff000000;
}
}
