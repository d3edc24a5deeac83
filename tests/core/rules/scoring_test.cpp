#include <gtest/gtest.h>

#include "base/random.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "core/rules/Deck.hpp"
#include "core/rules/Points.hpp"

namespace cribbage {
static std::string Explained(const ScoredMove& move) {
  std::string text;
  for (auto& record : move.explanation)
    text += fmt::format("{}{}{}:{}", text.empty() ? "" : " ", Name(record->scoreAction), record->points,
                        record->Cards->StringRepresentation());
  return text;
}

struct HandCase {
  const char *name, *hand, *starter;
  bool isCrib;
  int points;
  const char* explained;
};
static const HandCase handCases[] = {
    {"nothing", "2C,4D,6H,8S", "QC", false, 0, ""},
    {"four alone", "AC,2D,5H,7S", "", false, 2, "Fifteen2:AC,2D,5H,7S"},
    {"the perfect hand", "5D,5H,5S,JC", "5C", false, 29,
     "Nob1:JC Quad12:5C,5D,5S,5H Fifteen2:5C,JC Fifteen2:5D,5S,5H Fifteen2:5D,JC Fifteen2:5C,5S,5H Fifteen2:5S,JC "
     "Fifteen2:5C,5D,5H Fifteen2:5H,JC Fifteen2:5C,5D,5S"},
    {"double double run", "3C,3D,4C,4D", "5H", false, 20,
     "Pair2:3C,3D Pair2:4C,4D SeriesOf33:3C,4C,5H SeriesOf33:3D,4C,5H SeriesOf33:3C,4D,5H SeriesOf33:3D,4D,5H "
     "Fifteen2:3C,3D,4D,5H Fifteen2:3C,3D,4C,5H"},
    {"triple run", "7C,7D,7S,8C", "9H", false, 21,
     "Triple6:7C,7D,7S SeriesOf33:7C,8C,9H SeriesOf33:7D,8C,9H SeriesOf33:7S,8C,9H Fifteen2:7C,8C Fifteen2:7D,8C "
     "Fifteen2:7S,8C"},
    {"flush of four in a hand", "2H,6H,8H,QH", "KS", false, 4, "Flush44:2H,6H,8H,QH"},
    {"flush of four in a crib", "2H,6H,8H,QH", "KS", true, 0, "Flush4Crib0:2H,6H,8H,QH"},
    {"flush with the starter", "2H,6H,8H,QH", "KH", true, 5, "Flush55:2H,6H,8H,QH"},
};

TEST(Scoring, HandsAndCribsWithTheirExplanations) {
  for (auto& [name, cards, starter, isCrib, points, explained] : handCases) {
    SCOPED_TRACE(name);
    const CardCollection hand(cards);
    const auto top = *starter ? PlayingCard::Create(starter) : nullptr;
    CountMove move;
    const auto count = isCrib ? CountingUtilities::CountCrib : CountingUtilities::CountHand;
    EXPECT_EQ(count(&move, hand, top, false), points);
    EXPECT_EQ(count(nullptr, hand, top, false), points);
    EXPECT_EQ(move.points, points);
    EXPECT_EQ(move.TotalPoints(), points);
    EXPECT_EQ(Explained(move), explained);
  }
}

struct PlayCase {
  const char *name, *pile;
  int points;
  const char *reason, *explained;
};
static const PlayCase playCases[] = {
    {"first card", "5C", 0, "", ""},
    {"fifteen", "5C,10D", 2, "2 points for 15.", "Fifteen2:"},
    {"a pair needs neighbours", "5C,5D,10S,5H", 0, "", ""},
    {"pair and thirty-one", "KC,4D,3S,7H,7C", 4, "2 points for doubles. 2 points for 31.", "Pair2: ThirtyOne2:"},
    {"quad", "3C,3D,3S,3H", 12, "12 points for quads. ", "Quad12:"},
    {"run in any order", "2C,3D,4S,2H", 3, "3 points for series of 3. ", "SeriesOf33:"},
    {"run of seven", "AC,3D,5S,2H,4C,7D,6S", 7, "7 points for series of 7.", "SeriesOf77:"},
    {"run and fifteen", "4C,6D,5S", 5, "3 points for series of 3. 2 points for 15.", "SeriesOf33: Fifteen2:"},
};

TEST(Scoring, CardsLaidInThePegging) {
  for (auto& [name, cards, points, reason, explained] : playCases) {
    SCOPED_TRACE(name);
    const CardCollection pile(cards);
    CardMove move(MoveType::CardPlay, 1, pile.LastCard());
    CountingUtilities::CountPlayMove(move, pile);
    EXPECT_EQ(move.points, points);
    EXPECT_EQ(move.reason.View(), reason);
    EXPECT_EQ(Explained(move), explained);
  }
}

TEST(Scoring, BothWaysOfCountingAgree) {
  Rng().Seed(7);
  for (int round = 0; round < 20000; ++round) {
    auto deck = Deck::NewStandardDeck(1);
    deck->Shuffle();
    const int sizes[] = {4, 4, 5, 6};
    const int kind = round % 4;
    CardCollection cards;
    for (int i = 0; i < sizes[kind]; ++i) cards.Add(deck->DealCard());
    const auto starter = kind == 0 || kind == 2 ? nullptr : deck->DealCard();
    for (const bool isCrib : {false, true}) {
      CountMove move;
      const auto count = isCrib ? CountingUtilities::CountCrib : CountingUtilities::CountHand;
      ASSERT_EQ(count(&move, cards, starter, false), count(nullptr, cards, starter, false))
          << cards.StringRepresentation() << " " << (starter ? starter->Identifier() : "") << " crib " << isCrib;
    }
  }
}

// Every four-card hand with every starter.
static std::array<int, 30> CountsOfAllHands(bool isCrib) {
  std::array<int, 30> counts{};
  for (size_t a = 0; a < 52; ++a)
    for (size_t b = a + 1; b < 52; ++b)
      for (size_t c = b + 1; c < 52; ++c)
        for (size_t d = c + 1; d < 52; ++d) {
          const CardSum four = cardSums[a] + cardSums[b] + cardSums[c] + cardSums[d];
          for (size_t starter = 0; starter < 52; ++starter)
            if (starter != a && starter != b && starter != c && starter != d)
              ++counts.at(static_cast<size_t>(PointsWithStarter(four, static_cast<int>(starter), isCrib)));
        }
  return counts;
}

TEST(Scoring, AllHandsHaveThePublishedPoints) {
  const std::array<int, 30> published = {1009008, 99792,  2813796, 505008, 2855676, 697508, 1800268, 751324,
                                         1137236, 361224, 388740,  51680,  317340,  19656,  90100,   9168,
                                         58248,   11196,  2708,    0,      8068,    2496,   444,     356,
                                         3680,    0,      0,       0,      76,      4};
  EXPECT_EQ(CountsOfAllHands(false), published);
}

TEST(Scoring, AllCribsHaveThePublishedMean) {
  const auto counts = CountsOfAllHands(true);
  double points = 0;
  for (size_t i = 0; i < counts.size(); ++i) points += static_cast<double>(i) * counts[i];
  EXPECT_EQ(counts[0], 1022208);
  EXPECT_NEAR(points / 12994800, 4.734819, 5e-7);
}

TEST(Scoring, BestFourOfSeveral) {
  EXPECT_EQ(CountingUtilities::BestOfFourCount(CardCollection("5C,5D,5S,5H,KC,2D")), 20);
  EXPECT_EQ(CountingUtilities::BestOfFourCount(CardCollection("5C,5D,5S")), 0);
}

TEST(Scoring, GoldenHandsEndAlsoWhenNoHandPasses) {
  int asked = 0;
  const auto never = [&](const CardCollection&, const Ptr<PlayingCard>&) { return ++asked, false; };
  auto deck = Deck::NewStandardDeck(1);
  const auto move = CountingUtilities::CreateGoldenHandPlayMove(4, deck->DealCard(), deck, never);
  EXPECT_EQ(asked, 20000);
  EXPECT_EQ(move->newHand->Count(), 4);
  EXPECT_EQ(move->newDeck->Count(), 47);
  EXPECT_TRUE(move->newHand->Item(0)->isGolden);
  for (auto& card : *move->newHand) EXPECT_FALSE(move->newDeck->Contains(*card));
}
}
