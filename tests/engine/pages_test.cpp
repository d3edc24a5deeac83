#include "engine/pages.hpp"

#include "engine/robot.hpp"
#include "engine/scroll.hpp"
#include "engine/template.hpp"
#include "tests/engine/run.hpp"

namespace engine {
TEST(Pages, FollowTheirTabs) {
  AddView("Album", R"(view Canvas Pages at=fill
Tabs   Row ToggleGroup at=top-row height=100
  One    Toggle size=200,100
  Two    Toggle size=200,100 on=yes
  Three  Toggle size=200,100
Pages  at=fill
  First   Label text="first"
  Second  Label text="second"
  Third   Label text="third"
)");
  Robot robot;
  auto& album = Open<Pages>("Album");
  std::vector<int> turned;
  album.turned = [&](int page) { turned.push_back(page); };
  const auto seen = [&] {
    std::string names;
    for (auto* page : {"First", "Second", "Third"})
      if (robot.Find(page)) names += page;
    return names;
  };
  EXPECT_EQ(seen(), "Second");
  robot.Press("Tabs/Three");
  robot.Press("Tabs/Three");
  robot.Press("Tabs/One");
  EXPECT_EQ(seen(), "First");
  album.Turn(1);
  EXPECT_EQ(seen(), "Second");
  EXPECT_EQ(turned, (std::vector{2, 0, 1}));
  EXPECT_THROW(album.Turn(3), std::out_of_range);
}

struct Ware : Component {
  int number = -1;
  void Show(int item, int) { number = item; }
};
REGISTER(Ware)

TEST(Lists, PutTheirItemsIntoColumns) {
  AddView("WareView", "view Ware size=100,100\n");
  Object& stage = TheWorld().Add("stage");
  stage.Add<Canvas>();
  stage.place = {.low = {0, 0}, .high = {1, 1}};
  Object& shelf = stage.AddChild("shelf");
  shelf.place.size = {320, 250};
  auto& list = shelf.Add<List>();
  list.row.name = "WareView", list.rowHeight = 100, list.columns = 3, list.spacing = 10;
  list.Show<Ware>(std::vector{0, 1, 2, 3, 4, 5, 6, 7, 8, 9});
  RunFor(.1);
  const auto boxOf = [&](int item) {
    for (auto* ware : shelf.GetAllInChildren<Ware>())
      if (ware->number == item) return ware->Owner().Rect();
    return Box{};
  };
  EXPECT_EQ(boxOf(4).x, 110);
  EXPECT_EQ(boxOf(4).y, 110);
  EXPECT_EQ(boxOf(4).w, 100);
  EXPECT_EQ(boxOf(9).w, 0) << "it is below the edge";
  list.RevealRow(9);
  RunFor(.1);
  EXPECT_EQ(boxOf(9).x, 0);
  EXPECT_EQ(boxOf(9).y + boxOf(9).h, 250) << "the last line ends at the edge";
  EXPECT_LE(list.Made(), 12u);
}
}
