#include <gtest/gtest.h>

#include "engine/groups.hpp"
#include "engine/screen.hpp"
#include "engine/widgets.hpp"
#include "engine/world.hpp"

namespace engine {
static Object& OnCanvas() {
  Object& canvas = TheWorld().Add("canvas");
  canvas.Add<Canvas>();
  canvas.place = {.low = {0, 0}, .high = {1, 1}};
  return canvas;
}
static Object& Child(Object& parent, Vec size) {
  Object& child = parent.AddChild("child");
  child.place.size = size;
  return child;
}
static void ExpectBox(const Box& box, float x, float y, float w, float h) {
  EXPECT_NEAR(box.x, x, .01);
  EXPECT_NEAR(box.y, y, .01);
  EXPECT_NEAR(box.w, w, .01);
  EXPECT_NEAR(box.h, h, .01);
}

TEST(Layout, TheScreenKeepsItsLeastSizeInUnits) {
  struct {
    int w, h;
    Vec units;
  } const cases[] = {
      {1920, 1080, {1920, 1080}}, {2400, 1080, {2400, 1080}}, {2048, 1536, {1600, 1200}}, {960, 540, {1920, 1080}}};
  for (auto& c : cases) {
    TheScreen().Resize(c.w, c.h, {60, 0, 0, 0});
    EXPECT_NEAR(TheScreen().Size().x, c.units.x, .01) << c.w;
    EXPECT_NEAR(TheScreen().Size().y, c.units.y, .01) << c.w;
    EXPECT_NEAR(TheScreen().Inset()[0] * TheScreen().Zoom(), 60, .01);
  }
}

TEST(Layout, AnchorsInsetsAndPivots) {
  Object& canvas = OnCanvas();
  Object& frame = canvas.AddChild("frame");
  frame.place = {.size = {400, 200}};
  ExpectBox(frame.Rect(), 760, 440, 400, 200);
  Object& inner = frame.AddChild("inner");
  inner.place = {
      .low = {0, 1}, .high = {1, 1}, .pivot = {.5, 1}, .pos = {0, -10}, .size = {0, 50}, .inset = {20, 0, 30, 0}};
  ExpectBox(inner.Rect(), 20, 140, 350, 50);
  inner.SetSize({300, 60});
  ExpectBox(inner.Rect(), 45, 130, 300, 60);
  frame.scale = 2;
  frame.turn = 90;
  ExpectBox(frame.Bounds(), 760, 140, 400, 800);
  const Vec corner = frame.ToScreen()({0, 0});
  EXPECT_NEAR(corner.x, 1160, .01);
  EXPECT_NEAR(corner.y, 140, .01);
  EXPECT_NEAR(frame.ToLocal({1160, 340}).x, 100, .01);
  inner.SetPosition({960, 540});
  EXPECT_NEAR(inner.Position().x, 960, .01);
  EXPECT_NEAR(inner.Position().y, 540, .01);
}

TEST(Layout, AQuarterTurnAboutTheVerticalAxisHidesEverything) {
  Object& canvas = OnCanvas();
  Object& card = Child(canvas, {200, 300});
  card.Add<Panel>().blocks = true;
  card.yaw = 60;
  ExpectBox(card.Bounds(), 910, 390, 100, 300);
  EXPECT_EQ(TheScreen().Under({960, 540}), &card);
  card.yaw = 90;
  EXPECT_NEAR(card.Bounds().w, 0, .01);
  EXPECT_EQ(TheScreen().Under({960, 540}), nullptr);
}

TEST(Layout, RowsGrowPadAndFollowTheirContentInTheSameFrame) {
  Object& canvas = OnCanvas();
  Object& object = Child(canvas, {500, 100});
  auto& row = object.Add<Row>();
  row.spacing = 10, row.padding = {5, 0, 15, 0};
  Object &a = Child(object, {100, 40}), &b = Child(object, {50, 60});
  LayoutNow(object);
  ExpectBox(a.Rect(), 165, 30, 100, 40);
  ExpectBox(b.Rect(), 275, 20, 50, 60);
  b.place.grow = 1;
  LayoutNow(object);
  ExpectBox(b.Rect(), 115, 20, 370, 60);
  row.fit = FitSides::Width;
  LayoutNow(object);
  EXPECT_EQ(object.Size().x, 180);
  a.SetActive(false);
  LayoutNow(object);
  EXPECT_EQ(object.Size().x, 70);
}

TEST(Layout, AColumnOfFittedTextsIsRightAtOnce) {
  Object& canvas = OnCanvas();
  Object& object = Child(canvas, {300, 10});
  object.Add<Column>().fit = FitSides::Height;
  Object& text = object.AddChild("text");
  text.place = {.low = {0, 0}, .high = {1, 0}, .size = {100, 10}};
  auto& label = text.Add<Label>();
  label.style = &TheTheme().texts.at("body");
  label.text = "A text that is certainly much longer than the column is wide, so that it wraps";
  label.fit = FitSides::Height;
  LayoutNow(object);
  EXPECT_GT(text.Size().y, 3 * label.style->size);
  EXPECT_EQ(object.Size().y, text.Size().y);
  EXPECT_EQ(text.Size().x, 300);
}

TEST(Layout, FlowsWrapAndGridsCount) {
  Object& canvas = OnCanvas();
  Object& flow = Child(canvas, {250, 100});
  flow.Add<Flow>().align = Packing::Start;
  for (int i = 0; i < 3; ++i) Child(flow, {100, 40});
  LayoutNow(flow);
  ExpectBox(flow.Children()[1]->Rect(), 100, 0, 100, 40);
  ExpectBox(flow.Children()[2]->Rect(), 0, 40, 100, 40);
  Object& object = Child(canvas, {250, 100});
  auto& grid = object.Add<Grid>();
  grid.align = Packing::Start, grid.columns = 2, grid.fit = FitSides::Height, grid.lineSpacing = 5;
  for (int i = 0; i < 5; ++i) Child(object, {1, 1});
  LayoutNow(object);
  ExpectBox(object.Children()[3]->Rect(), 100, 105, 100, 100);
  EXPECT_EQ(object.Size().y, 310);
}

TEST(Layout, CanvasesSortByLayerOrderAndAge) {
  const auto solid = [](Object& parent, int layer, int order, bool overrides = false) -> Object& {
    Object& o = parent.AddChild(fmt::format("{}/{}", layer, order));
    o.place = {.low = {0, 0}, .high = {1, 1}};
    auto& canvas = o.Add<Canvas>();
    canvas.layer = layer, canvas.order = order, canvas.overrides = overrides;
    o.Add<Panel>().blocks = true;
    return o;
  };
  Object& root = TheWorld().Add("root");
  root.place = {.low = {0, 0}, .high = {1, 1}};
  Object& top = solid(root, 2, 0);
  Object& low = solid(root, 1, 5);
  Object& twin = solid(root, 1, 5);
  EXPECT_EQ(TheScreen().Under({9, 9}), &top);
  top.SetActive(false);
  EXPECT_EQ(TheScreen().Under({9, 9}), &twin);
  Object& raised = solid(low, 3, 0, true);
  EXPECT_EQ(TheScreen().Under({9, 9}), &raised);
  raised.Add<Group>().blocks = false;
  EXPECT_EQ(TheScreen().Under({9, 9}), &twin);
  low.alpha = 0;
  twin.Destroy();
  EXPECT_EQ(TheScreen().Under({9, 9}), nullptr);
}
}
