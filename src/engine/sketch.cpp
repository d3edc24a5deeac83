#include "engine/sketch.hpp"

#include "engine/screen.hpp"

namespace engine {
Sketch::Sketch(int width, int height, const std::array<float, 4>& inset)
    : easel(MakeSoftwareEasel(PixelBox{0, 0, width, height})),
      list([this](Bitmap bitmap) { return easel->Upload(std::move(bitmap)); }) {
  TheScreen().Resize(width, height, inset);
}
Bitmap Sketch::Draw() {
  easel->Forget();
  list.Restart();
  TheScreen().Draw(list);
  easel->Show(list);
  return easel->Capture();
}
}
