#include "core/ai/AIProfileDataContainer.hpp"
#include "core/ai/CribPlayerDataDriven.hpp"
#include "core/rules/MugginsGameBoard.hpp"
#include "tests/core/rules/BoardSetup.hpp"

namespace cribbage {
struct Quiet : ILogger {
  void Log(const std::string&) override { ++lines; }
  void Log(const std::string&, Color) override { ++lines; }
  int lines = 0;
};

// Lists of cards that stay alive as long as the context.
class ContextValues : public testing::Test {
 protected:
  float Fetch(const char* key, const char* measure = "") { return fetcher.FetchValue(key, context, measure); }
  void SetList(const char* key, const char* codes) {
    kept.push_back(Cards(codes));
    auto& list = context.List(key);
    list.clear();
    for (auto& card : *kept.back()) list.push_back(card.get());
  }
  void SetCard(const char* key, const char* code) {
    kept.push_back(Cards(code));
    context.Set(key, kept.back()->Item(0).get());
  }
  std::shared_ptr<Quiet> logger = std::make_shared<Quiet>();
  EngineContextValueFetcher fetcher{logger};
  MoveContext context;
  std::vector<Ptr<CardCollection>> kept;
};

TEST_F(ContextValues, MeasureAHand) {
  struct {
    const char *cards, *measure;
    int value;
  } rows[] = {
      {"5C,JD,KS", "Total", 25},           {"5C,5D,10S,JH", "FifteensCount", 4},
      {"4C,4D,4S,9H", "SameRankScore", 6}, {"4C,9D,4S", "SameRankScore", 0},
      {"3C,4D,4S,5H", "RunScore", 6},      {"3C,3D,4S,4H,5H", "RunScore", 12},
      {"2C,3D,4S,5H", "RunScore", 4},      {"2C,3D,5S,6H", "RunScore", 0},
      {"AC,3D,4S,5H", "RunScore", 3},      {"3C,4D,9S", "Distance", 6},
      {"10C,JD,QS,5H", "10", 3},           {"3C,4D,9S", "", 3},
      {"3C,4D,9S", "Colours", 3},
  };
  for (auto& row : rows) {
    SetList("HandCards", row.cards);
    EXPECT_EQ(Fetch("HandCards", row.measure), row.value) << row.cards << " " << row.measure;
  }
  EXPECT_EQ(logger->lines, 1);  // about the colours
}

TEST_F(ContextValues, AStarterCompletesAFlush) {
  SetList("HandCards", "2H,4H,6H,8H");
  EXPECT_EQ(Fetch("HandCards", "SameSuit"), 4);
  SetCard("TopCard", "KH");
  EXPECT_EQ(Fetch("HandCards", "SameSuit"), 5);
  SetCard("TopCard", "KC");
  EXPECT_EQ(Fetch("HandCards", "SameSuit"), 4);
}

TEST_F(ContextValues, MeasureThePegging) {
  struct {
    const char *card, *pile, *measure;
    int value;
  } rows[] = {
      {"7C", "7D,7S", "PegRankScore", 6}, {"7C", "7D,8S", "PegRankScore", 0}, {"5C", "4D,6S", "PegRun", 3},
      {"5C", "6D,4S", "PegRun", 0},       {"7C", "7D,8S", "SameRankCard", 1},
  };
  for (auto& row : rows) {
    SetCard("Card", row.card);
    SetList("PegPile", row.pile);
    EXPECT_EQ(Fetch("PegPile", row.measure), row.value) << row.card << " on " << row.pile << " " << row.measure;
  }
  SetCard("Card", "KC"), SetList("PegPile", "3D,JS");
  EXPECT_EQ(Fetch("PegDistance"), 2);
  SetList("XHand", "KD,6S,AH");
  SetCard("Card", "5C");
  for (int total : {0, 16}) {
    context.Set("PegTotal", total);
    EXPECT_EQ(Fetch("XHand", "PegSpecialScore"), 1) << total;
  }
  EXPECT_EQ(Fetch("PegTotal"), 21);
  EXPECT_EQ(Fetch("PegTotal", "Half"), 10.5);
  EXPECT_EQ(Fetch("PegCurrent"), 16);
  SetCard("Card", "6C"), SetList("PegPile", "4D"), SetList("XHand", "5S,KH,7S");
  EXPECT_EQ(Fetch("XHand", "PegSpecialRunCount"), 1);
}

TEST_F(ContextValues, WhatIsMissingIsZeroAndAWrongKindAnError) {
  EXPECT_EQ(Fetch("Card"), 0);
  EXPECT_EQ(logger->lines, 1);
  EXPECT_EQ(Fetch("XHand", "Total"), 0);
  EXPECT_EQ(Fetch("Weather"), 0);
  SetCard("TopCard", "KH");
  EXPECT_THROW(Fetch("TopCard"), std::invalid_argument);
}

static DataDrivenProcessor Processor() { return DataDrivenProcessor(std::make_unique<EngineContextValueFetcher>()); }
template <class T>
static T Parsed(const char* json) {
  T value;
  EXPECT_TRUE(FromText(json, value).empty()) << json;
  return value;
}

TEST(DataDrivenProcessor, WeighsTrees) {
  MoveContext context;
  context.Set("OwnCrib", 1);
  const std::pair<const char*, float> rows[] = {
      {R"({"value":3,"valueContextKey":"OwnCrib","valueContextOperation":"AddMultiplyChildren","weights":[{"value":2}]})",
       8},
      {R"({"value":3,"valueContextKey":"OwnCrib","valueContextOperation":"Multiply","weights":[{"value":2}]})", 5},
      {R"({"value":3,"valueContextKey":"OwnCrib","valueContextOperation":"Add","weights":[{"value":2}]})", 6},
      {R"({"value":3,"valueContextKey":"OwnCrib","valueContextOperation":"Forget","weights":[{"value":2}]})", 2},
      {R"({"value":3,"weights":[{"value":2}]})", 5},
      {R"({"value":3,"weights":[{"value":2}],"conditions":[{"contextKey":"OwnCrib","comparison":0}]})", 0},
  };
  for (auto& [json, weight] : rows) EXPECT_EQ(Processor().CalculateWeight(Parsed<DataWeight>(json), context), weight);
}

TEST(DataDrivenProcessor, CarriesTheResultOfAConditionOn) {
  MoveContext context;
  context.Set("OwnCrib", 1);
  const std::tuple<const char*, bool, bool> rows[] = {
      {"[]", true, true},
      {R"([{"contextKey":"OwnCrib","comparison":1},{"contextKey":"OwnCrib","comparison":0}])", false, false},
      {R"([{"contextKey":"OwnCrib","comparison":0},{"contextKey":"OwnCrib","comparison":1}])", true, true},
      {R"([{"contextKey":"OwnCrib","comparison":0},{}])", true, false},
      {R"([{},{"contextKey":"OwnCrib","comparison":0}])", true, true},
      {R"([{"contextKey":"OwnCrib","comparisonType":"GreaterThan","comparison":0,"conditions":[{"contextKey":"OwnCrib"}]}])",
       false, false},
  };
  for (auto& [json, passOnAny, passes] : rows)
    EXPECT_EQ(Processor().Evaluate(Parsed<std::vector<DataCondition>>(json), context, passOnAny), passes) << json;
}

TEST(DataDrivenProcessor, DrawsByWeightAmongTheGoodOnes) {
  Random random(3);
  std::map<int, int> drawn;
  for (int i = 0; i < 7000; ++i) {
    SmallList<WeightedChoice> choices = {{4, {0}}, {1, {1}}, {3, {2}}};
    ++drawn[DataDrivenProcessor::Choose(choices, random, .5f).choices[0]];
  }
  EXPECT_EQ(drawn.count(1), 0u);
  EXPECT_NEAR(drawn[0], 4000, 150);
  SmallList<WeightedChoice> worthless = {{0, {0}}, {-2, {1}}}, none;
  EXPECT_EQ(DataDrivenProcessor::Choose(worthless, random, 1).choices[0], 0);
  EXPECT_THROW(DataDrivenProcessor::Choose(none, random, 1), std::logic_error);
}

static std::shared_ptr<const DataAIProfile> Profile(const char* json) {
  return std::make_shared<DataAIProfile>(Parsed<DataAIProfile>(json));
}

TEST(CribPlayerDataDriven, ChoosesWhatItsProfileWeighsMost) {
  const auto profile = Profile(R"({"weightThreshold":1,"weightByEvent":{
    "Discard":{"value":1,"valueContextKey":"HandCards","valueContextOperation":"Multiply","valueContextMeasure":"Total"},
    "PlayCard":{"value":1,"valueContextKey":"PegTotal","valueContextOperation":"Multiply"}}})");
  CribPlayerDataDriven player(profile, "Collector");
  auto board = BoardInPlay("9C,2D,KS,3H,10C,8D", "AC,AD");
  board->stage = GameStage::Discard;
  const auto discard = Cast<DiscardMove>(player.GetBestMove(*board));
  EXPECT_EQ(discard->firstCard->Identifier() + discard->secondCard->Identifier(), "2D3H");
  board->stage = GameStage::PlayCards;
  board->currentTotal = 22;
  EXPECT_EQ(Cast<CardMove>(player.GetBestMove(*board))->card->Identifier(), "9C");
  board->currentTotal = 31;
  EXPECT_FALSE(player.GetBestMove(*board));
}

TEST(CribPlayerDataDriven, AProfileWithoutTheDecisionIsAnError) {
  CribPlayerDataDriven player(Profile("{}"), "Empty");
  auto board = BoardInPlay("9C,2D", "AC,AD");
  EXPECT_THROW(player.GetBestMove(*board), std::runtime_error);
}

TEST(CribPlayerDataDriven, MugPercentIsTheChanceNotToMug) {
  const std::pair<int, double> rows[] = {{0, 1}, {30, .7}, {100, 0}};
  for (auto& [value, share] : rows) {
    const auto json = fmt::format(R"({{"weightByEvent":{{"MugPercent":{{"value":{}}}}}}})", value);
    CribPlayerDataDriven player(Profile(json.c_str()), "Mugger");
    auto board = BoardInPlay("5C,JD,JS,AH", "AC,2D,6S,8H", "5H", GameMode::Muggins);
    board->stage = GameStage::CountCards;
    auto count = board->CountCards(0, false);
    count->points = 1, count->Autocount = false;
    board->ApplyMove(count);
    int mugs = 0;
    for (int i = 0; i < 4000; ++i) mugs += player.GetBestMove(*board)->type == MoveType::Mug;
    EXPECT_NEAR(mugs / 4000., share, .04) << value;
  }
}

TEST(AIProfiles, AreFoundByNameAndDifficulty) {
  AIProfileDataContainer profiles;
  profiles.AddProfiles(R"({"profileByName":{"Easy":{"sortPriority":2},"Medium":{"sortPriority":1},"Spare":{}}})");
  profiles.AddProfiles(R"({"profileByName":{"Spare":{"sortPriority":3}},"author":"somebody"})");
  profiles.AddMap(R"({"4":"Medium","1":"Easy","x":"Easy","3":"Unknown","2":"Medium"})");
  const std::pair<int, const char*> rows[] = {{0, "Easy"}, {1, "Easy"}, {2, "Medium"}, {3, "Medium"}, {9, "Medium"}};
  for (auto& [difficulty, name] : rows) EXPECT_EQ(profiles.GetData(difficulty).name, name) << difficulty;
  EXPECT_EQ(AIProfileDataContainer::GetLegacyDifficulty(*profiles.FromName("Medium"), "Medium"), 4);
  EXPECT_EQ(AIProfileDataContainer::GetLegacyDifficulty(*profiles.FromName("Spare"), "Spare"), 6);
  std::string order;
  for (auto& profile : profiles.GetAllSorted()) order += profile.name;
  EXPECT_EQ(order, "MediumEasySpare");
  EXPECT_FALSE(AIProfileDataContainer().GetData(3).data);
  EXPECT_THROW(profiles.AddProfiles("{"), std::invalid_argument);
}
}
