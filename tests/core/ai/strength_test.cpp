#include "core/ai/AIConfigByMatchStreak.hpp"
#include "core/ai/AISimulation.hpp"
#include "core/ai/TrueSkill.hpp"

namespace cribbage {
TEST(TrueSkill, MovesBothRatingsAsPublished) {
  const SkillRating won = TrueSkill::After({}, {}, true), lost = TrueSkill::After({}, {}, false);
  EXPECT_NEAR(won.mean, 29.205, .001);
  EXPECT_NEAR(lost.mean, 20.795, .001);
  EXPECT_NEAR(won.standardDeviation, 7.194, .001);
  EXPECT_DOUBLE_EQ(lost.standardDeviation, won.standardDeviation);
  const SkillRating beaten = TrueSkill::After({900, 1}, {1, 1}, false);
  EXPECT_TRUE(std::isfinite(beaten.mean) && beaten.standardDeviation > 0);
}

TEST(Elo, AWinMovesEqualPlayersByHalfTheFactor) {
  const EloSimulation elo;
  std::vector<double> first = {1500}, second = {1500};
  elo.UpdateRatings({&first, &second}, {121, 90});
  EXPECT_NEAR(first.back(), 1515.89, .001);
  EXPECT_NEAR(second.back(), 1484.11, .001);
  EXPECT_EQ(elo.FileName(), "ELO_progression_10_32_100_0.1_400.csv");
}

TEST(Elo, EveryPlayerGetsItsGames) {
  EloSimulation elo;
  elo.numGames = 20, elo.averageOver = 2;
  const std::vector<std::string> names = {"A", "B"};
  EloSimulation::Ratings averaged;
  for (int run = 0; run < 2; ++run)
    elo.Average(averaged, elo.RunSingleEloSimulation(names, [](auto& first, auto&) {
      return first == "A" ? std::array{121, 80} : std::array{80, 121};
    }));
  EXPECT_EQ(averaged["A"].size(), 20u);
  EXPECT_EQ(averaged["A"][0], 1500);
  EXPECT_GT(averaged["A"].back(), averaged["B"].back());
  EXPECT_TRUE(elo.Csv(names, averaged).starts_with("A,1500.0,15"));
}

TEST(WinRates, AreWrittenAsATable) {
  WinRateMatrix matrix({"A", "B"});
  matrix.Set(0, 1, .625f);
  EXPECT_EQ(matrix.Csv(), " ,A,B\nA,-1,0.625\nB,0.375,-1\n");
  EXPECT_EQ(WinRateMatrix::FileName("2021-03-04 05:06:07Z", 1000), "2021-03-04_05.06.07Z(1000GamesEach).csv");
}

TEST(WinRates, StandBelowEachOtherOnAScreen) {
  WinRateMatrix matrix({"Random", "CSharpCode6", "Expertlike99"});
  matrix.Set(0, 1, .625f);
  const auto digits = [](std::string text) {  // figure spaces as dots
    for (size_t at; (at = text.find("\u2007")) != text.npos;) text.replace(at, 3, ".");
    return text;
  };
  EXPECT_EQ(digits(matrix.NamesLine()), ".......... Random CSharp6 Expert9");
  EXPECT_EQ(digits(matrix.RowLine(0)), "Random.......X....62.5%....X...");
  EXPECT_EQ(digits(matrix.RowLine(1)), "CSharpC6..37.5%....X......X...");
}

TEST(Showdown, AddsUpScoresAndWins) {
  ShowdownTotals totals;
  totals.Add({{0, {121, 1}}, {1, {90, 0}}});
  totals.Add({{0, {100, 0}}, {1, {121, 1}}});
  totals.Add({{0, {121, 1}}, {1, {119, 0}}});
  EXPECT_EQ(totals.Line(0, "CSharpCode"), "  [CSharpCode] Score: 342 Win: 2(66.67%)");
}

TEST(OpponentTable, TellsLevelsFromProfiles) {
  AIDifficultyTableData table({1, 2, 3, 4, 5, 6});
  const std::tuple<const char*, int, AITypeData> rows[] = {
      {"", 3, {AIType::Legacy, 3}},
      {"", 0, {AIType::Legacy, 1}},
      {"", 9, {AIType::Legacy, 6}},
      {"not a list", 2, {AIType::Legacy, 2}},
      {"[]", 2, {AIType::Legacy, 2}},
      {"[100,200,300]", 2, {AIType::DataDriven, 2}},
      {"[650]", 1, {AIType::DataDriven, 6}},
      {"[0,150,9]", 1, {AIType::Legacy, 1}},
      {"[0,150,9]", 2, {AIType::DataDriven, 1}},
      {"[0,150,9]", 3, {AIType::Legacy, 6}},
  };
  for (auto& [json, league, opponent] : rows) {
    table.Prepare(json);
    EXPECT_EQ(table.GetAIPlayerData(league), opponent) << json << " " << league;
  }
}

TEST(MatchStreak, MovesTheLevelWithEachNewGame) {
  AIConfigByMatchStreak streak;
  streak.Prepare("[3]");
  EXPECT_FALSE(streak.IsEnable());
  streak.Prepare("[3,2,7]");
  const auto level = [&](PlayerForm form) { return streak.GetAIPlayerDataByLevel(4, AIType::Legacy, form).Difficulty; };
  const PlayerForm winning{.winStreak = 3, .isNewGame = true};
  EXPECT_EQ(level(winning), 5);
  EXPECT_EQ(level(winning), 6);
  EXPECT_EQ(level(winning), 6);
  EXPECT_EQ(level({.winStreak = 3, .isNewGame = false}), 6);
  EXPECT_EQ(level({.winStreak = 2, .isNewGame = true}), 4);
  EXPECT_FALSE(streak.previousAITypeData);
  EXPECT_EQ(level({.loseStreak = 2, .isNewGame = true}), 3);
  EXPECT_EQ(level({.daysInactive = 7, .winStreak = 9, .isNewGame = true}), 2);
}
}
