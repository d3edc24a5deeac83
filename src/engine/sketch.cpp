#include "engine/sketch.hpp"

#include "engine/layoutcheck.hpp"
#include "engine/screen.hpp"

namespace engine {
Sketch::Sketch() : list([this](auto drawn) { return easel->Upload(std::move(drawn)); }) {}

// One scale for all, so that what was drawn for one device serves the others.
void Sketch::Use(const Device& device) {
  constexpr float kScale = .375f;
  TheScreen().Resize(device.width, device.height, device.inset);
  auto inset = TheScreen().Inset();
  for (float& side : inset) side *= kScale;
  const Vec size = TheScreen().Size() * kScale;
  easel = MakeSoftwareEasel(PixelBox{0, 0, int(size.x), int(size.y)});
  TheScreen().Resize(int(size.x), int(size.y), inset);
}

void Sketch::UseScreen() {
  const Vec size = TheScreen().Size() * TheScreen().Zoom();
  easel = MakeSoftwareEasel(PixelBox{0, 0, int(std::lround(size.x)), int(std::lround(size.y))});
}
Bitmap Photograph() {
  Sketch sketch;
  sketch.UseScreen();
  return sketch.Draw();
}

std::vector<DrawCommand> Sketch::Commands() {
  list.Restart();
  TheScreen().Draw(list);
  return list.commands;
}
Bitmap Sketch::Draw() {
  easel->Forget();
  for (auto before = Commands(); Commands() != before;) before = list.commands;  // new scales are drawn bit by bit
  easel->Show(list);
  return easel->Capture();
}
}
