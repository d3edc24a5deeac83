#include <gtest/gtest.h>

#include "base/random.hpp"
#include "core/rules/CardSorter.hpp"
#include "core/rules/Deck.hpp"
#include "core/rules/GameServices.hpp"

namespace cribbage {
TEST(Cards, CodesReadAsTheyAlwaysDid) {
  const struct {
    const char *code, *identifier;
  } cases[] = {{"10S", "10S"}, {"10s", "10S"}, {"10X", "10S"}, {"AH", "AH"}, {"KD", "KD"}, {"JC", "JC"}, {"7D", "7D"}};
  for (auto& [code, identifier] : cases) EXPECT_EQ(PlayingCard(code).Identifier(), identifier);
  EXPECT_EQ(PlayingCard(7, PlayingCardSuit::Joker).Identifier(), "7 ");
  for (auto* wrong : {"", "S", "QQS"}) EXPECT_THROW(PlayingCard{std::string_view(wrong)}, std::invalid_argument);
}

TEST(Cards, AStandardDeckIsDealtFromTheKingOfHearts) {
  auto deck = Deck::NewStandardDeck(1);
  EXPECT_EQ(deck->Count(), 52);
  EXPECT_EQ(deck->DealCard()->Identifier(), "KH");
  EXPECT_EQ(deck->Item(0)->Identifier(), "AC");
  EXPECT_EQ(deck->Item(1)->uniqueId, deck->Item(0)->uniqueId + 1);
}

TEST(Cards, CollectionsKnowCardsByIdentityAndByRankAndSuit) {
  CardCollection cards("AC,2C,3C,4C");
  const auto copy = cards.Item(1)->Copy();
  EXPECT_TRUE(cards.Contains(*copy));
  EXPECT_TRUE(cards.Remove(*copy));
  EXPECT_TRUE(cards.Remove(PlayingCard("AC")));
  EXPECT_FALSE(cards.Remove(PlayingCard("AC")));
  EXPECT_EQ(cards.LastCards(2)->StringRepresentation(), "4C,3C");
  EXPECT_THROW(cards.Item(2), std::out_of_range);
  EXPECT_FALSE(CardCollection().DealCard());
}

TEST(Cards, ReadCardsAreOneObjectAgain) {
  CardCollection hand("5H,JD");
  std::vector<Ptr<CardCollection>> lists = {hand.Copy(), New<CardCollection>()};
  lists[1]->Add(lists[0]->Item(1));
  std::vector<Ptr<CardCollection>> read;
  EXPECT_TRUE(FromText(ToText(lists), read).empty());
  EXPECT_EQ(read[0]->Item(1), read[1]->Item(0));
  EXPECT_GT(PlayingCard().uniqueId, read[0]->Item(1)->uniqueId);
}

TEST(Cards, HandsAreSortedOnlyForThoseWhoGetItSo) {
  struct Sorting : GameServices {
    bool CardSorting() override { return true; }
  } sorting;
  CardCollection hand("KC,2D,2C,9S");
  const auto first = hand.Item(0);
  CardSorter::SortingHand(hand);
  EXPECT_EQ(hand.Item(0), first);
  SetServices(&sorting);
  CardSorter::SortingHand(hand);
  SetServices(nullptr);
  EXPECT_EQ(hand.StringRepresentation(), "2C,2D,9S,KC");
  EXPECT_EQ(hand.Item(3)->uniqueId, first->uniqueId);
  EXPECT_EQ(hand.Item(3)->cardSortIndex, 3);
}
}
