#include "engine/screen.hpp"
#include "table/cards/CardFactory.hpp"
#include "table/cards/Fans.hpp"
#include "table/look/CardRow.hpp"
#include "tests/engine/run.hpp"
#include "tests/table/Table.hpp"

namespace cribbage {
// A fan of 200 units in the middle of a table of 1000 x 500.
struct CardViews : testing::Test {
  engine::Object& table = engine::TheWorld().Add("table");
  CardFanController* fan = nullptr;
  void SetUp() override {
    table.Add<engine::Canvas>();
    table.place.size = {1000, 500};
    engine::Object& place = table.AddChild("fan");
    place.place = {.low = {.5f, .5f}, .high = {.5f, .5f}, .pivot = {.5f, .5f}, .size = {200, 100}};
    fan = &place.Add<CardFanController>();
  }
  CardController& Make(const char* card) {
    const auto shown = PlayingCard::Create(card);
    shown->currentState = CardState::FaceUp;
    return CardFactory::controllerForCard(shown, table);
  }
  void Fill(const CardCollection& cards) {
    for (auto& card : cards) fan->Add(Make(card->Identifier().c_str()));
    fan->RearrangeCards();
  }
  std::vector<int> Places() const {
    std::vector<int> places;
    for (auto& card : fan->Cards()) places.push_back(int(std::lround(card->Owner().place.pos.x)));
    return places;
  }
  std::string Order() const {
    std::string order;
    for (auto& card : fan->Cards()) order += card->CardIdentifier() + " ";
    return order;
  }
};

TEST_F(CardViews, LieInEqualSlots) {
  Fill(CardCollection("2C,3C,4C,5C"));
  EXPECT_EQ(Places(), (std::vector{-60, -20, 20, 60}));
  fan->alignment = CardAlignment::Left;
  fan->adjustInBounds = true;
  fan->spacing = 90;
  fan->RearrangeCards();
  EXPECT_EQ(Places(), (std::vector{-75, -25, 25, 75}));
}

TEST_F(CardViews, GoWhereTheyAreDropped) {
  const std::tuple<const char*, engine::Box, const char*> drops[] = {
      {"onto the third slot", {5, -50, 40, 100}, "3C 4C 2C 5C "},
      {"over two slots alike", {-20, -50, 40, 100}, "3C 2C 4C 5C "},
      {"beside the fan", {300, -50, 40, 100}, "2C 3C 4C 5C "}};
  for (auto& [name, rect, order] : drops) {
    SCOPED_TRACE(name);
    fan->Clear();
    Fill(CardCollection("2C,3C,4C,5C"));
    auto& card = *fan->Cards()[0];
    card.SetDragging(true);
    fan->OnCardDrag(card, rect, true);
    card.SetDragging(false);
    fan->OnCardDragEnded(card, rect);
    RunFor(.3);
    EXPECT_EQ(Order(), order);
    EXPECT_EQ(Places(), (std::vector{-60, -20, 20, 60}));
    for (int i = 1; i < 4; ++i)  // each lies on the one to its left
      EXPECT_GT(fan->Cards()[size_t(i)]->Owner().Index(), fan->Cards()[size_t(i - 1)]->Owner().Index());
  }
}

TEST_F(CardViews, TellThatTheyHaveArrivedWhenTheTimeIsOver) {
  auto& card = Make("5H");
  int told = 0;
  card.SetIsBestCardForCrib(true);
  card.AnimateToPosition({100, 0}, 1, [&](CardController&) { ++told; });
  RunFor(.3);
  EXPECT_EQ(card.Owner().place.pos.x, 100);
  EXPECT_EQ(told, 0);
  RunFor(.8);
  EXPECT_EQ(told, 1);
}

// What a hint lifts is played all the same, and stays where it was played.
TEST_F(CardViews, CanLeaveWhileAHintLiftsThem) {
  Fill(CardCollection("2C,3C"));
  auto& card = *fan->Cards()[0];
  card.ShowHandHint();
  RunFor(.2);
  fan->Remove(card);
  card.AnimateToPosition({300, -40}, .1);
  RunFor(1.5);
  EXPECT_EQ(card.Owner().place.pos, Vec(300, -40));
}

TEST_F(CardViews, LieOneOverTheOtherWhileTheyLeave) {
  Fill(CardCollection("2C,3C,4C"));
  const auto cards = fan->Cards();
  fan->SendAway([](auto&) { return Vec(0, 200); }, .4);
  EXPECT_LT(cards[0]->Owner().Index(), cards[1]->Owner().Index());
  EXPECT_LT(cards[1]->Owner().Index(), cards[2]->Owner().Index());
}

TEST_F(CardViews, TurnedDownTheyAnswerNoTap) {
  auto& card = Make("5H");
  card.CardSelected = [](CardController&) {};
  card.Flip();
  RunFor(.6);
  EXPECT_FALSE(card.CardSelected);
  EXPECT_EQ(card.Card()->currentState, CardState::FaceDown);
  EXPECT_TRUE(card.Owner().GetInChildren<CardPicture>()->ShowsBack());
}

struct CardBacks : Table {};
TEST_F(CardBacks, AreTheSameInHandAndCrib) {
  std::set<std::string> seen;
  for (const auto mode : {GameMode::Classic, GameMode::Muggins}) {
    const auto board = Start(mode);
    player.PlayUntil([&] { return board->stage == GameStage::PlayCards && Container().UserInputEnabled(); });
    const auto back = Container().PlayerhandController().Cards()[0]->Owner().GetInChildren<CardPicture>()->back;
    const auto* crib = robot.Find("CribController")->GetInChildren<CardRow>(true);
    EXPECT_EQ(crib->cards, fmt::format("{0} {0} {0} {0}", back));
    seen.insert(back);
  }
  EXPECT_EQ(seen.size(), 2u) << "each mode has its own";
}
}
