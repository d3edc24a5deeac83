#include "table/look/CardPicture.hpp"
#include "tests/debug/Page.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
static std::string CardsIn(const Object& row) {
  std::string cards;
  for (auto* card : row.GetAllInChildren<CardPicture>()) cards += card->card + " ";
  return cards;
}

TEST(CardPage, CountsWhatIsTyped) {
  const Page page("DebugCardFactory");
  const auto count = [&](const char* hand, const char* starter, const char* key) {
    page.Type("HandInputField", hand), page.Type("TopInputField", starter);
    page.Press(key);
    return page.Text("ScoreHandCount");
  };
  EXPECT_EQ(count("5S,5D,5C,JH", "", "CalculateHandScore"), "Hand CARD Scoring = 14");
  EXPECT_EQ(count("5S,5D,5C,JH", "5H", "CalculateTopHandScore"), "Hand+TOP CARD Scoring = 29");
  EXPECT_EQ(count("2S,4S,6S,8S", "", "CalculateTopHandScore"), "Hand+TOP CARD Scoring = 0") << "no flush in a crib";
  for (auto* wrong : {"", "5S", "5S,5D,5C,XH", "5S,5D,5C,99H", "5S,,5C,4H"})
    for (auto* key : {"CalculateHandScore", "CalculateTopHandScore"})
      EXPECT_EQ(count(wrong, "5H", key), "Hand+TOP CARD Scoring = 0") << wrong;
}

TEST(CardPage, LaysTwoCardsAway) {
  const Page page("DebugCardFactory");
  page.Type("CardArrayInput", "5S,6D,7C,8H,QS,KD");
  for (int i = 0; i < 2; ++i) page.Press("DiscardRandomGenerateCard");
  EXPECT_EQ(CardsIn(page.Find("FullHandRect")), "5S 6D 7C 8H QS KD ");
  EXPECT_EQ(CardsIn(page.Find("FourHandRect")), "5S 7C 8H QS ");
  EXPECT_EQ(CardsIn(page.Find("CribHandRect")), "6D KD ");
  EXPECT_EQ(page.Find("InfoRect").GetAllInChildren<Label>().size(), 15u);
  page.Type("CardArrayInput", "");
  page.Press("DiscardRandomGenerateCard");
  EXPECT_EQ(page.Find("FourHandRect").GetAllInChildren<CardPicture>().size(), 4u);
  page.Press("CreateCard");
  const auto all = CardsIn(page.Find("RectTransform"));
  EXPECT_TRUE(all.starts_with("AD AS AH AC 2D ") && all.ends_with(" KC ")) << all;
}
}
