/*
 * Checks easing curves at fixed points, then animation components by their effect on a live
 * object. The fixture adds the object to the world, each test hangs one component on it, and
 * RunFor lets time pass before alpha, scale, turn or position is read.
 */
#include "ui/Animations.hpp"
#include "tests/engine/run.hpp"
#include "ui/EasingFunctions.hpp"

namespace cribbage {
struct EasingCase {
  const char* name;
  std::function<float(float)> curve;
  float quarter, end;
};
TEST(EasingFunctions, GoFromStartToEnd) {
  using E = EasingFunctions;
  // The quarter values follow from the formulas at t = .25: the arch is the curve times its mirror
  // image, .0625 * .5625 = .03515625, and bezier 7 with its inner points at 0 leaves t^7.
  const EasingCase cases[] = {
      {"smooth start", E::SmoothStart2, .0625f, 1},
      {"smooth stop", E::SmoothStop2, .4375f, 1},
      {"arch", [](float t) { return E::Arch(E::SmoothStart2, t); }, .03515625f, 0},
      {"bezier 3", [](float t) { return E::NormalizedBezier3(0, 1, t); }, .15625f, 1},
      {"bezier 7", [](float t) { return E::NormalizedBezier7(0, 0, 0, 0, 0, 0, t); }, 6.1035e-5f, 1},
      {"bounce out", E::BounceEaseOut, .47265625f, 1},
      {"bounce in", E::BounceEaseIn, .02734375f, 1},
  };
  for (auto& test : cases) {
    EXPECT_NEAR(test.curve(0), 0, 1e-6f) << test.name;
    EXPECT_NEAR(test.curve(.25f), test.quarter, 1e-5f) << test.name;
    EXPECT_NEAR(test.curve(1), test.end, 1e-6f) << test.name;
  }
}

struct Animations : testing::Test {
  Object& object = engine::TheWorld().Add("object");
};

TEST_F(Animations, AFlashGoesOnBeyondItsEnd) {
  // Inactive while duration and curve are set, so that the flash becomes active with both in
  // place.
  object.SetActive(false);
  auto& flash = object.Add<Animation_Flash>();
  flash.duration = .5f;
  flash.alphaCurve.points = {{0, 0}, {1, .25f}, {2, 1}};
  object.SetActive(true);
  // Half a second is one duration, so the curve is read at 1 and gives .25; the next half reads it
  // at 2.
  RunFor(.5, .1);
  EXPECT_NEAR(object.alpha, .25f, .001f);
  RunFor(.5, .1);
  EXPECT_NEAR(object.alpha, 1, .001f);
}
TEST_F(Animations, ScalingInEndsExactlyAtThePlacedSize) {
  object.scale = 1.3f;
  object.Add<ScaleInAnimation>();
  RunFor(.07, .07);
  EXPECT_LT(object.scale, .3f);
  RunFor(1.4, .07);
  EXPECT_EQ(object.scale, 1.3f);
}
TEST_F(Animations, ShrinkingStaysAtItsEndUnlessItLoops) {
  auto& shrink = object.Add<ShrinkAnimation>();
  shrink.curve.points = {{0, 1}, {1, .5f}};
  RunFor(5, .1);
  EXPECT_FLOAT_EQ(object.scale, .5f);
  shrink.loop = true;
  // Looping takes the finished animation back to the curve's first point, 1.
  RunFor(.1, .1);
  EXPECT_FLOAT_EQ(object.scale, 1);
}
TEST_F(Animations, ASpinnerTurnsOnceASecond) {
  object.Add<RotateAnimation>();
  RunFor(.25, .05);
  // Either direction of turning will do.
  EXPECT_NEAR(std::abs(object.turn), 90, .1f);
}
TEST_F(Animations, ABounceComesBackToItsPlace) {
  object.SetActive(false);
  object.Add<BounceAnimation>();
  object.SetActive(true);
  RunFor(.2, .02);
  EXPECT_LT(object.place.pos.y, -25);
  RunFor(1, .02);
  EXPECT_EQ(object.place.pos.y, 0);
}
}
