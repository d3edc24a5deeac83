#include "app/utils/GeometryExtensions.hpp"

#include <gtest/gtest.h>

#include "engine/world.hpp"

namespace cribbage::GeometryExtensions {
TEST(Geometry, UnionIsWhatBothCover) {
  EXPECT_EQ(MyExtensions::Union({0, 0, 10, 10}, {5, 6, 10, 10}), (engine::Box{5, 6, 5, 4}));
  EXPECT_EQ(MyExtensions::Union({0, 0, 10, 10}, {20, 0, 5, 5}), engine::Box());
  EXPECT_EQ(MyExtensions::Area(MyExtensions::Union({0, 0, 10, 10}, {2, 2, 3, 3})), 9);
}

TEST(Geometry, ARectangleIsSeenAlongTheAxesOfAnother) {
  auto& element = engine::TheWorld().Add("element");
  auto& target = engine::TheWorld().Add("target");
  element.SetSize({100, 40});
  target.place.pos = {300, 70};  // makes no difference
  target.scale = 2;
  const auto plain = MyExtensions::RectInLocalRectangle(element, target);
  EXPECT_NEAR(plain.w, 50, .01);
  EXPECT_NEAR(plain.h, 20, .01);
  EXPECT_NEAR(plain.x, element.ToScreen()({0, 0}).x / 2, .01);
  target.turn = 90;
  const auto turned = MyExtensions::RectInLocalRectangle(element, target);
  EXPECT_NEAR(turned.w, 20, .01);
  EXPECT_NEAR(turned.h, 50, .01);
}
}
