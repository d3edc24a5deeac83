/*
 * Fills meshes from the graphics and checks them by number of quads, by vertex positions and by
 * the grey at chosen points. Most tests go through Filled, which uses a 200 by 100 rectangle
 * around the origin unless given another, so x runs from -100 to 100 and y from -50 to 50. Black
 * and white as end colours let a single channel stand for the progress of a gradient. The curved
 * element is tested apart, on vertices passed to it directly.
 */
#include <gtest/gtest.h>

#include "engine/world.hpp"
#include "ui/graphics/GradientFill.hpp"
#include "ui/graphics/Shapes.hpp"

namespace cribbage {
static const LocalRect centred{200, 100, .5f, .5f};
static const FloatColor black{0, 0, 0, 1}, white{1, 1, 1, 1};

static Mesh Filled(const MeshGraphic& graphic, const LocalRect& rect = centred) {
  Mesh mesh;
  graphic.Fill(mesh, rect);
  // Two triangles of three indices make a quad.
  EXPECT_EQ(mesh.triangles.size(), mesh.Quads() * 6);
  return mesh;
}
// The grey of the vertex at that point; every vertex there must agree.
static int GreyAt(const Mesh& mesh, Vec at) {
  // Stays -1 when no vertex lies there, which the tables use to say that a point must have none.
  int grey = -1;
  for (auto& vertex : mesh.vertices)
    if ((vertex.at - at).Length() < .01f) {
      EXPECT_TRUE(grey < 0 || grey == vertex.color.r);
      grey = vertex.color.r;
    }
  return grey;
}

TEST(VertexColours, AreClampedAndRoundedToEven) {
  // .5 * 255 is 127.5, which goes to the even neighbour 128; -1 and 2 are clamped to 0 and 255.
  EXPECT_EQ((FloatColor{.5f, -1, 2, 1}.To32()), (engine::Color{128, 0, 255, 255}));
}

struct GradientCase {
  const char* name;
  GradientType type;
  GradientDirection direction;
  float x, y;
  bool flip;
  std::vector<std::pair<Vec, int>> greys;  // from black to white
};
// A linear fill places its middle colour by x, even when it runs vertically, measured from the
// edge that has endColor: "up" is white at y = -50, so .25 of the height 100 puts 128 at -25. Its
// y of .9 and its flip change nothing. A bar going up has endColor on both outer edges, one going
// right has it in the middle. In the flipped diagonal, x counts from the right and y from the top,
// which puts the middle at (50, 10); the edge points beside it get the means .25 and .75, or 64
// and 191.
static const GradientCase gradients[] = {
    {"up",
     GradientType::Linear,
     GradientDirection::Up,
     .25f,
     .9f,
     true,
     {{{-100, -50}, 255}, {{100, -25}, 128}, {{0, 50}, -1}, {{100, 50}, 0}}},
    {"down",
     GradientType::Linear,
     GradientDirection::Down,
     .25f,
     .5f,
     false,
     {{{-100, -50}, 0}, {{-100, 25}, 128}, {{-100, 50}, 255}}},
    {"left",
     GradientType::Linear,
     GradientDirection::Left,
     .25f,
     .5f,
     false,
     {{{-100, 50}, 255}, {{-50, 50}, 128}, {{100, 50}, 0}}},
    {"right",
     GradientType::Linear,
     GradientDirection::Right,
     .25f,
     .5f,
     false,
     {{{-100, 50}, 0}, {{50, 50}, 128}, {{100, 50}, 255}}},
    {"bar up",
     GradientType::Bar,
     GradientDirection::Up,
     .5f,
     .5f,
     false,
     {{{-100, 0}, 0}, {{100, 50}, 255}, {{100, -50}, 255}}},
    {"bar right",
     GradientType::Bar,
     GradientDirection::Right,
     .5f,
     .5f,
     false,
     {{{0, 50}, 255}, {{100, 50}, 0}, {{-100, -50}, 0}}},
    {"diagonal",
     GradientType::Diagonal,
     GradientDirection::Right,
     .25f,
     .4f,
     true,
     {{{100, -50}, 0}, {{-100, 50}, 255}, {{50, 10}, 128}, {{50, -50}, 64}, {{-100, 10}, 191}}},
    {"radial",
     GradientType::Radial,
     GradientDirection::Down,
     .5f,
     .5f,
     false,
     {{{0, 0}, 0}, {{100, 0}, 255}, {{0, -50}, 255}, {{-100, 50}, 255}}},
};

TEST(Gradients, TakeTheirColoursWhereTheyShould) {
  for (auto& test : gradients) {
    SCOPED_TRACE(test.name);
    GradientFill fill;
    fill.color = black, fill.endColor = white;
    fill.gradientType = test.type, fill.direction = test.direction;
    fill.midPointX = test.x, fill.midPointY = test.y, fill.flipHorizontal = test.flip;
    const auto mesh = Filled(fill);
    // Indexed by the value of the gradient type, so the counts must keep the order of the enum.
    const size_t quads[] = {2, 2, 21, 4};
    EXPECT_EQ(mesh.Quads(), quads[size_t(test.type)]);
    for (auto& [at, grey] : test.greys) EXPECT_EQ(GreyAt(mesh, at), grey) << at.x << ", " << at.y;
  }
  GradientFill unknown;
  // One past the four types counted above; such a value draws nothing instead of failing.
  unknown.gradientType = GradientType(4);
  EXPECT_EQ(Filled(unknown).Quads(), 0u);
}

TEST(GlowBars, AreCutIntoSegments) {
  // Each segment takes two quads, and a count of zero or less gives an empty mesh.
  for (auto [segments, quads] : {std::pair{-1, 0u}, {0, 0u}, {1, 2u}, {10, 20u}}) {
    GlowBar bar;
    bar.segments = segments;
    EXPECT_EQ(Filled(bar).Quads(), quads);
  }
  GlowBar bar;
  bar.startColor = black;
  // With the pivot at a quarter of the height, y runs from -25 to 75. The start colour belongs at
  // the pivot's height, 0, not at the middle of the rectangle, 25.
  const auto mesh = Filled(bar, {200, 100, .5f, .25f});
  EXPECT_EQ(GreyAt(mesh, {-100, 0}), 0);
  EXPECT_EQ(GreyAt(mesh, {-100, 75}), 255);
}

struct PieCase {
  int resolution;
  std::vector<float> percents;
  size_t quads;
  Vec first, last;  // points of the rim
};
TEST(PieCharts, CutTheirSlicesClockwiseFromTheBottom) {
  // A slice gets resolution * percent / 100 quads with the fraction dropped: 25 of 20 gives 5,
  // while 4 gives .8 and so none. Zero and negative slices add nothing and don't move the next
  // one. A sum above 100 runs on past the full turn, so {100, 25} has 25 quads and ends at the
  // left.
  const PieCase cases[] = {
      {20, {100}, 20, {0, -50}, {0, -50}},
      {20, {25, 25, 50}, 20, {0, -50}, {0, -50}},
      {20, {25}, 5, {0, -50}, {-100, 0}},
      {20, {0, -3, 25, 4}, 5, {0, -50}, {-100, 0}},
      {20, {50, 4}, 10, {0, -50}, {0, 50}},
      {0, {100}, 0, {}, {}},
      {20, {}, 0, {}, {}},
      {20, {100, 25}, 25, {0, -50}, {-100, 0}},
  };
  for (auto& test : cases) {
    PieChart pie;
    pie.resolution = test.resolution;
    std::vector<ChartDatum> data;
    for (float percent : test.percents) data.push_back({white, percent});
    pie.SetData(data);
    const auto mesh = Filled(pie);
    ASSERT_EQ(mesh.Quads(), test.quads) << test.percents.size();
    // An empty pie has no rim, and reading vertices[1] below would be out of range.
    if (mesh.vertices.empty()) continue;
    EXPECT_LT((mesh.vertices[1].at - test.first).Length(), .01f);
    EXPECT_LT((mesh.vertices.back().at - test.last).Length(), .01f);
  }
}

TEST(Arcs, FillTheirRectangleWithADome) {
  Arc arc;
  arc.color = black;
  const auto mesh = Filled(arc);
  EXPECT_EQ(mesh.Quads(), 20u);
  EXPECT_EQ(GreyAt(mesh, {0, -50}), 0);
  EXPECT_EQ(GreyAt(mesh, {0, 50}), 255);
  EXPECT_LT((mesh.vertices[1].at - Vec{-100, -50}).Length(), .01f);
}

TEST(CurvedElements, LiftTheMiddleAndLeaveTheEdges) {
  auto& object = engine::TheWorld().Add("curved");
  object.place.size = {200, 100};
  auto& curve = object.Add<CurvedElement>();
  std::vector<MeshVertex> vertices{{{-100, 5}, {}}, {{-50, 5}, {}}, {{0, 5}, {}}, {{100, 5}, {}}};
  curve.ModifyVertices(vertices);
  // The multiplier's default lifts nothing, so the second call starts from the same heights.
  EXPECT_EQ(vertices[2].at.y, 5);
  curve.curveMultiplier = 10;
  curve.ModifyVertices(vertices);
  // The lift is a sine over the width: x = -50 is a quarter of the way, giving 5 + 10 * sin(45°) =
  // 12.0711, and the middle gets the full 10.
  const float expected[] = {5, 12.0711f, 15, 5};
  for (size_t i = 0; i < 4; ++i) EXPECT_NEAR(vertices[i].at.y, expected[i], .001f);
}
}
