#include <gtest/gtest.h>

#include "engine/painter.hpp"
#include "engine/screen.hpp"
#include "engine/scroll.hpp"
#include "engine/template.hpp"
#include "engine/tween.hpp"
#include "engine/widgets.hpp"
#include "engine/window.hpp"
#include "engine/world.hpp"

namespace engine {
class Drawing : public testing::Test {
 protected:
  Window window{{.width = 320, .height = 216, .hidden = true, .driver = "software"}};  // a fifth of a pixel a unit
  Object& Flat(Object& parent, Box at, const char* color) {
    Object& o = parent.AddChild(color);
    o.place = {.low = {0, 0}, .high = {0, 0}, .pivot = {0, 0}, .pos = {at.x, at.y}, .size = {at.w, at.h}};
    auto& surface = surfaces.emplace_back();
    FindColor(color, surface.top);
    surface.bottom = surface.top;
    o.Add<Panel>().surface = &surface;
    return o;
  }
  Object& Stage() {
    Object& canvas = TheWorld().Add("canvas");
    canvas.Add<Canvas>();
    canvas.place = {.low = {0, 0}, .high = {1, 1}};
    return canvas;
  }
  uint32_t PixelAt(Vec units) {
    TheWorld().Step(0);
    const Bitmap picture = window.Capture();
    return picture.At(int(units.x * TheScreen().Zoom()), int(units.y * TheScreen().Zoom())) & 0xffffff;
  }
  std::deque<Surface> surfaces;
};

TEST_F(Drawing, NothingIsDrawnWhileNothingChanges) {
  Object& red = Flat(Stage(), {0, 0, 400, 400}, "#ff0000");
  EXPECT_TRUE(window.Draw());
  EXPECT_FALSE(window.Draw());
  red.place.pos.x = 5;
  EXPECT_TRUE(window.Draw());
  EXPECT_FALSE(window.Draw());
}

TEST_F(Drawing, PartsOfAFadingObjectDoNotShowThrough) {
  Object& blue = Flat(Stage(), {0, 0, 800, 800}, "#0000ff");
  Object& red = Flat(blue, {100, 100, 600, 600}, "#ff0000");
  Flat(red, {200, 200, 200, 200}, "#00ff00");
  EXPECT_EQ(PixelAt({400, 400}), 0x00ff00u);
  red.alpha = .5f;
  const uint32_t mixed = PixelAt({400, 400});
  EXPECT_EQ(mixed >> 16, 0u);
  EXPECT_NEAR(int(mixed >> 8 & 255), 128, 2);
  EXPECT_NEAR(int(mixed & 255), 127, 2);
}

TEST_F(Drawing, ALongTextHasAllItsLinesWhereverItIsRead) {
  Object& sheet = Flat(Stage(), {0, 0, 800, 1000}, "#000000");
  sheet.Add<Mask>();
  Object& log = sheet.AddChild("log");
  auto& label = log.Add<Label>();
  label.color = kWhite;
  label.align = Align::Left;
  std::string text = "MMMM";
  for (int i = 1; i < 100; ++i) text += "\nMMMM";
  label.text = text;
  const Vec size = MeasureText(text, label.Style());
  const float line = size.y / 100;
  ASSERT_GT(size.y, 3000);
  for (const float read : {0.f, 500.f, 1300.f, size.y - 1000}) {
    log.place = {.low = {0, 0}, .high = {0, 0}, .pivot = {0, 0}, .pos = {0, -read}, .size = size};
    TheWorld().Step(0);
    const Bitmap picture = window.Capture();
    for (float middle = (std::ceil(read / line) + .5f) * line - read; middle < 1000 - line; middle += line) {
      int ink = 0;
      for (int x = 0; x < 10; ++x) ink += (picture.At(x, int(middle * TheScreen().Zoom())) & 0xff) > 0x40;
      EXPECT_GT(ink, 0) << "at " << read + middle;
    }
  }
}

TEST_F(Drawing, MasksHideWhatLeavesThem) {
  Object& blue = Flat(Stage(), {0, 0, 400, 400}, "#0000ff");
  Flat(blue, {200, 0, 800, 200}, "#ff0000");
  EXPECT_EQ(PixelAt({600, 100}), 0xff0000u);
  blue.Add<Mask>();
  EXPECT_EQ(PixelAt({600, 100}), 0u);
  EXPECT_EQ(PixelAt({300, 100}), 0xff0000u);
}

TEST_F(Drawing, SoftEdgesLetThroughWhatLiesBelow) {
  Object& blue = Flat(Stage(), {0, 0, 800, 400}, "#0000ff");
  Object& sight = Flat(blue, {200, 0, 400, 400}, "#00000000");
  auto& scroll = sight.Add<Scroll>();
  scroll.content = Flat(sight, {0, 0, 1200, 400}, "#ff0000");
  scroll.soft = 200;
  EXPECT_EQ(PixelAt({202, 100}), 0xff0000u);  // nothing has gone beyond the edge yet
  scroll.SetOffset({300, 0});
  EXPECT_EQ(PixelAt({190, 100}), 0x0000ffu);
  const uint32_t mixed = PixelAt({300, 100});
  EXPECT_NEAR(int(mixed >> 16), 128, 4);
  EXPECT_NEAR(int(mixed & 255), 128, 4);
  EXPECT_EQ(PixelAt({410, 100}), 0xff0000u);
}

TEST_F(Drawing, NoStripStaysOfACardThatHasNearlyLeftItsRow) {
  Object& sight = Flat(Stage(), {200, 0, 900, 400}, "#0000ff");
  auto& scroll = sight.Add<Scroll>();
  scroll.content = Flat(sight, {0, 0, 1800, 400}, "#00000000");
  scroll.soft = 100;
  for (float x : {0, 400, 800}) Flat(*scroll.content, {x, 0, 350, 400}, "#ff0000");
  scroll.SetOffset({300, 0});
  EXPECT_EQ(PixelAt({240, 100}), 0x0000ffu);
  EXPECT_EQ(PixelAt({310, 100}), 0xff0000u);  // and the next one is whole
  scroll.SetOffset({0, 0});
  EXPECT_EQ(PixelAt({210, 100}), 0xff0000u);
}

// What rests is kept as one picture: it must never differ from a fresh drawing.
TEST_F(Drawing, KeptPicturesStayTrue) {
  Open("SampleLobby");
  Object& canvas = Stage();
  std::vector<Object*> movers;
  for (int i = 0; i < 4; ++i) movers.push_back(&Flat(canvas, {float(300 * i), 300, 200, 200}, "#ffcc0080"));
  for (int frame = 0; frame < 60; ++frame) {
    if (frame % 20 < 10) movers[size_t(frame / 20)]->turn += 7;
    if (frame == 30) TheWorld().Find("SampleLobby/Cards/Muggins/Title")->Get<Label>()->text = "Changed";
    TheWorld().Step(.02);
    window.Draw();
    if (frame % 7) continue;
    const Bitmap kept = window.Picture(), fresh = window.Capture();
    ASSERT_EQ(kept.pixels, fresh.pixels) << "frame " << frame;
  }
}

TEST_F(Drawing, TextShrinksAndTellsWhenEvenThatDoesNotHelp) {
  const TextStyle& style = TheTheme().texts.at("body");
  EXPECT_TRUE(TextFits("Short", style, {300, 60}));
  EXPECT_TRUE(TextFits("Slightly longer than it", style, {300, 60}));
  EXPECT_FALSE(TextFits("Much longer than anything that would ever fit into so small a box", style, {300, 60}));
  const Vec one = MeasureText("two words", style), wrapped = MeasureText("two words", style, one.x * .7f);
  EXPECT_EQ(wrapped.y, one.y * 2);
  EXPECT_GT(MeasureText("<size=80>two</size> words", style).x, one.x * 1.2f);
  EXPECT_EQ(MeasureText("<color=red>two</color> <brass>words</>", style).x, one.x);
}
}
