#include "base/archive.hpp"

namespace base {
ENUMERATION(Hue, Red, Green = 4, Blue)

struct Shape : Saved {
  Hue hue = Hue::Red;
  void Fields(Archive& a) override { a("hue", hue); }
};
struct Circle : Shape {
  double radius = 1;
  void Fields(Archive& a) override { Shape::Fields(a), a("radius", radius); }
};
REGISTER_SAVED(Shape)
REGISTER_SAVED(Circle)

struct Drawing {
  std::string title = "untitled";
  int count = 7;
  std::vector<Ptr<Shape>> shapes;
  std::map<std::string, bool> flags;
  void Fields(Archive& a) { a("title", title), a("count", count), a("shapes", shapes), a("flags", flags); }
};

TEST(Archive, TagsRestoreTheClass) {
  Drawing drawing;
  auto circle = New<Circle>();
  circle->hue = Hue::Blue, circle->radius = 2.5;
  drawing.shapes = {circle, nullptr};
  const auto text = ToText(drawing, TaggedForm);
  EXPECT_EQ(text,
            R"({"title":"untitled","count":7,"shapes":[{"$type":"Circle","hue":5,"radius":2.5},null],"flags":{}})");
  Drawing read;
  EXPECT_TRUE(FromText(text, read, TaggedForm).empty());
  ASSERT_TRUE(Cast<Circle>(read.shapes[0]));
  EXPECT_EQ(ToText(read, TaggedForm), text);
}

TEST(Archive, NamedFormLeavesDefaultsOut) {
  Drawing drawing;
  drawing.count = 0;
  drawing.shapes = {New<Shape>()};
  drawing.shapes[0]->hue = Hue::Green;
  EXPECT_EQ(ToText(drawing, NamedForm), R"({"title":"untitled","shapes":[{"hue":"Green"}],"flags":{}})");
}

TEST(Archive, WrongMembersKeepTheirValueAndAreReported) {
  Drawing read;
  const auto problems = FromText(
      R"({"count":"many","title":"x","more":1,"shapes":[{"$type":"Nothing"},5,{"hue":"Green"}]})", read, TaggedForm);
  EXPECT_EQ(problems.size(), 3u);
  EXPECT_EQ(read.count, 7);
  EXPECT_EQ(read.title, "x");
  ASSERT_EQ(read.shapes.size(), 3u);
  EXPECT_FALSE(read.shapes[0] || read.shapes[1]);
  EXPECT_EQ(read.shapes[2]->hue, Hue::Green);
}

TEST(Archive, NumbersBeyondTheirTypeAreRefused) {
  int8_t small = 1;
  float real = 1;
  Hue hue = Hue::Green;
  EXPECT_FALSE(FromText("300", small).empty());
  EXPECT_FALSE(FromText("1e300", real).empty());
  EXPECT_FALSE(FromText("4294967296", hue).empty());
  EXPECT_EQ(small, 1);
  EXPECT_EQ(real, 1);
  EXPECT_EQ(hue, Hue::Green);
}

TEST(Archive, KeysOfAnEnumerationAreNamesOrNumbers) {
  std::map<Hue, int> counts;
  EXPECT_EQ(FromText(R"({"Blue":1,"4":2,"0":3,"Pink":4,"":5,"4x":6})", counts).size(), 3u);
  EXPECT_EQ(counts, (std::map<Hue, int>{{Hue::Red, 3}, {Hue::Green, 2}, {Hue::Blue, 1}}));
  EXPECT_EQ(ToText(counts, NamedForm), R"({"Red":3,"Green":2,"Blue":1})");
  EXPECT_EQ(ToText(counts), R"({"0":3,"4":2,"5":1})");
}

TEST(Archive, DatesAreTexts) {
  Utc date{};
  EXPECT_TRUE(FromText(R"("2026-12-22T21:30:07+02:00")", date).empty());
  EXPECT_EQ(ToText(date), R"("2026-12-22T19:30:07.000Z")");
  EXPECT_FALSE(FromText(R"("yesterday")", date).empty() || FromText("5", date).empty());
  EXPECT_EQ(ToText(date), R"("2026-12-22T19:30:07.000Z")");
}

// One of a kind by name: reading it twice gives the same object.
struct Stone : Saved {
  std::string name;
  void Fields(Archive& a) override { a("name", name); }
  static Ptr<Stone> Recognise(Archive& a, const Ptr<Stone>& read) {
    return a.Memory<std::map<std::string, Ptr<Stone>>>().try_emplace(read->name, read).first->second;
  }
};

TEST(Archive, AnObjectThatOccursTwiceIsReadAsOne) {
  std::vector<Ptr<Stone>> stones;
  EXPECT_TRUE(FromText(R"([{"name":"ruby"},{"name":"opal"},{"name":"ruby"}])", stones).empty());
  EXPECT_EQ(stones[0], stones[2]);
  EXPECT_NE(stones[0], stones[1]);
}
}
