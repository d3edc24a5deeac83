#pragma once
#include "engine/bitmap.hpp"

// A page of pictures with captions.
namespace tools {
constexpr int kCaption = 36;  // as high as one is
void Paste(engine::Bitmap& page, const engine::Bitmap& picture, int left, int top);
void Write(engine::Bitmap& page, const std::string& text, int left, int top, int width = 1200);
}
