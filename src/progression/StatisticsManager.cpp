#include "progression/StatisticsManager.hpp"

#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "engine/preferences.hpp"
#include "progression/LeagueManager.hpp"
#include "tournaments/TournamentManager.hpp"

namespace cribbage {
using engine::Preferences;
using Type = StatisticType;
constexpr auto CURRENT_WIN_STREAK_KEY = "currentWinStreak", CURRENT_LOSE_STREAK_KEY = "currentLoseStreak",
               BEST_WIN_STREAK_KEY = "bestWinStreak", TUTORIAL_GAME_COUNT = "tutorialGameCount",
               TUTORIAL_LOSE_COUNT = "tutorialLoseCount", CHALLENGES_COMPLETED = "challengesCompleted",
               DAILY_GOALS_COMPLETED = "dailyGoalsCompleted", TOURNAMENT_POINTS_TOTAL = "tournamentPoints-Total",
               TOURNAMENT_GAMES_COUNT = "tournamentGamesCount", TOURNAMENT_COUNT = "tournamentCount",
               TOURNAMENT_POINTS_BEST_GAME = "tournamentPoints-BestGame",
               TOURNAMENT_POINTS_BEST_LEADERBOARD = "tournamentPoints-BestLeaderboard",
               ACHIEVEMENT_STARS_COUNT = "achievementStarsCount", TOTAL_COIN_SPENT = "totalCointSpent",
               TOTAL_RMPURCHASE_COUNT = "RMPurchaseCount", INTERSTITIAL_WATCHED = "InterstitialsWatchedStatistic",
               RV_WATCHED = "RvWatchedStatistic", AD_REVENUE_INTERSTITIAL = "adRevenue-Interstitial",
               AD_REVENUE_RV = "adRevenue-RV", AD_REVENUE_BANNER = "adRevenue-Banner";

static void Add(const std::string& key, int value = 1) { PlayFabManager::IncrementStatistic(key, value); }
static void Raise(const std::string& highScore, int value) {
  if (PlayFabManager::GetHighScoreStatistic(highScore) < value) PlayFabManager::SetHighScoreStatistic(highScore, value);
}
static std::string KeyOf(GameMode mode, int difficulty, Type type) {
  return StatisticsManager::StatisticKey(mode, LeagueManager::DifficultyToLeagueType(difficulty), type);
}
static std::string PlaceKey(TournamentTopPlaceEnum place) {
  return fmt::format("tournamentLeaderboard{}Count", Name(place));
}

std::string StatisticsManager::StatisticKey(GameMode gameMode, LeagueType league, Type type) {
  return fmt::format("{}-{}-{}", Name(gameMode), Name(league), Name(type));
}
int StatisticsManager::GetStatistic(const std::string& key) { return PlayFabManager::GetStatistic(key); }
int StatisticsManager::GetHighScore(const std::string& key) { return PlayFabManager::GetHighScoreStatistic(key); }

static Type ResultOf(const GameBoard& board) {
  if (board.iWon())
    return board.IsDoubleSkunk() ? Type::VictoryDoubleSkunk : board.IsSkunk() ? Type::VictorySkunk : Type::Victory;
  return board.IsDoubleSkunk() ? Type::LossDoubleSkunk : board.IsSkunk() ? Type::LossSkunk : Type::Loss;
}
void StatisticsManager::RecordGameStatistics(const GameBoard& board) {
  const auto mode = board.configuration.gameMode;
  const int difficulty = std::max(1, board.configuration.difficulty);
  Add(KeyOf(mode, difficulty, ResultOf(board))), Add(KeyOf(mode, difficulty, Type::GameCount));
  PlayFabManager::Sync();
  if (!dynamic_cast<const FirstGameBoard*>(&board)) return;
  if (!board.iWon()) Add(TUTORIAL_LOSE_COUNT);
  Add(TUTORIAL_GAME_COUNT);
  PlayFabManager::Sync();
}
void StatisticsManager::RecordRound(GameMode gameMode, int difficulty, int playPoints, int cribPoints, int handPoints,
                                    bool hadCrib) {
  const auto key = [&](Type type) { return KeyOf(gameMode, difficulty, type); };
  Add(key(Type::RoundsCount)), Add(key(Type::HandCount));
  Add(key(Type::HandPointsTotal), handPoints), Add(key(Type::PlayPointsTotal), playPoints);
  if (hadCrib) Add(key(Type::CribCount)), Add(key(Type::CribPointsTotal), cribPoints);
  Raise(key(Type::BestHand), handPoints);
}
static void MoveTo(const char* counter, int target) { Add(counter, target - PlayFabManager::GetStatistic(counter)); }
void StatisticsManager::SetLastGameState(bool won) {
  MoveTo(CURRENT_WIN_STREAK_KEY, won ? CurrentWinStreak() + 1 : 0);
  Raise(BEST_WIN_STREAK_KEY, CurrentWinStreak());
  MoveTo(CURRENT_LOSE_STREAK_KEY, won ? 0 : CurrentLoseStreak() + 1);
}
void StatisticsManager::RecordTournamentGameStats(int points) {
  Add(TOURNAMENT_POINTS_TOTAL, points), Add(TOURNAMENT_GAMES_COUNT);
  Raise(TOURNAMENT_POINTS_BEST_GAME, points);
}
void StatisticsManager::RecordTournamentStats(int points, TournamentTopPlaceEnum place) {
  Add(TOURNAMENT_COUNT);
  Raise(TOURNAMENT_POINTS_BEST_LEADERBOARD, points);
  if (place != TournamentTopPlaceEnum::None) Add(PlaceKey(place));
}
void StatisticsManager::IncrementChallengesCompleted() { Add(CHALLENGES_COMPLETED); }
void StatisticsManager::IncrementDailyGoalsCompleted() { Add(DAILY_GOALS_COMPLETED); }
void StatisticsManager::IncrementAchievementStars(int count) { Add(ACHIEVEMENT_STARS_COUNT, count); }
void StatisticsManager::IncrementCoinSpent(int count) { Add(TOTAL_COIN_SPENT, count); }
void StatisticsManager::IncrementRmPurchaseCount(int count) { Add(TOTAL_RMPURCHASE_COUNT, count); }

int StatisticsManager::GetStatistic(GameMode gameMode, LeagueType league, Type type) {
  return GetStatistic(StatisticKey(gameMode, league, type));
}
int StatisticsManager::GetStatistic(GameMode gameMode, int difficulty, Type type) {
  return GetStatistic(KeyOf(gameMode, difficulty, type));
}
int StatisticsManager::GetWinOrLossCount(GameMode gameMode, LeagueType league, bool win) {
  const auto get = [&](Type type) { return GetStatistic(gameMode, league, type); };
  return win ? get(Type::Victory) + get(Type::VictorySkunk) + get(Type::VictoryDoubleSkunk)
             : get(Type::Loss) + get(Type::LossSkunk) + get(Type::LossDoubleSkunk);
}
int StatisticsManager::GetWinLossStatistic(GameMode gameMode, int difficulty, bool win) {
  const auto get = [&](Type type) { return GetStatistic(gameMode, difficulty, type); };
  return win ? get(Type::Victory) + 2 * get(Type::VictorySkunk) + 3 * get(Type::VictoryDoubleSkunk)
             : get(Type::Loss) + 2 * get(Type::LossSkunk) + 3 * get(Type::LossDoubleSkunk);
}

template <class E, class F>
static int SumStatForAllEnumValues(F statProvider) {
  int sum = 0;
  for (auto& member : NamesOf(E{}).Members()) sum += statProvider(E(member.second));
  return sum;
}
static int OverLeagues(GameMode mode, Type type) {
  return SumStatForAllEnumValues<LeagueType>(
      [&](LeagueType league) { return StatisticsManager::GetStatistic(mode, league, type); });
}
static int OverModes(int (*statistic)(GameMode)) { return SumStatForAllEnumValues<GameMode>(statistic); }
#define BY_MODE(Operation, type) \
  int StatisticsManager::Operation(GameMode gameMode) { return OverLeagues(gameMode, Type::type); }
BY_MODE(GetCompletedGameCount, GameCount)
BY_MODE(GetTotalGamesWonSkunk, VictorySkunk)
BY_MODE(GetTotalGamesWonDoubleSkunk, VictoryDoubleSkunk)
BY_MODE(GetNumberOfCribsPlayed, CribCount)
BY_MODE(GetNumberOfHandsPlayed, HandCount)
BY_MODE(GetNumberOfRoundsPlayed, RoundsCount)
BY_MODE(GetTotalHandPoints, HandPointsTotal)
BY_MODE(GetTotalCribPoints, CribPointsTotal)
BY_MODE(GetTotalPlayPoints, PlayPointsTotal)
#undef BY_MODE
int StatisticsManager::GetTotalGamesWon(GameMode gameMode) {
  return SumStatForAllEnumValues<LeagueType>([&](LeagueType l) { return GetWinOrLossCount(gameMode, l, true); });
}
int StatisticsManager::GetTotalGamesLost(GameMode gameMode) {
  return SumStatForAllEnumValues<LeagueType>([&](LeagueType l) { return GetWinOrLossCount(gameMode, l, false); });
}
int StatisticsManager::GetGameCountByLeague(LeagueType league) {
  return SumStatForAllEnumValues<GameMode>([&](GameMode mode) { return GetStatistic(mode, league, Type::GameCount); });
}
static float Quotient(int of, int by) { return float(of) / float(by); }
float StatisticsManager::GetWinRate(LeagueType league) {
  const int won = SumStatForAllEnumValues<GameMode>([&](GameMode m) { return GetWinOrLossCount(m, league, true); });
  return Quotient(won, GetGameCountByLeague(league));
}

int StatisticsManager::TotalGameCount() { return OverModes(GetCompletedGameCount); }
int StatisticsManager::TotalGamesWon() { return OverModes(GetTotalGamesWon); }
int StatisticsManager::TotalGamesLost() { return OverModes(GetTotalGamesLost); }
int StatisticsManager::TotalGamesWonSkunk() { return OverModes(GetTotalGamesWonSkunk); }
int StatisticsManager::TotalGamesWonDoubleSkunk() { return OverModes(GetTotalGamesWonDoubleSkunk); }
float StatisticsManager::WinRate() { return Quotient(TotalGamesWon(), TotalGameCount()); }
int StatisticsManager::TotalHandPoints() { return OverModes(GetTotalHandPoints); }
int StatisticsManager::TotalHandsCount() { return OverModes(GetNumberOfHandsPlayed); }
int StatisticsManager::TotalCribPoints() { return OverModes(GetTotalCribPoints); }
int StatisticsManager::TotalCribsCount() { return OverModes(GetNumberOfCribsPlayed); }
int StatisticsManager::TotalPlayPoints() { return OverModes(GetTotalPlayPoints); }
int StatisticsManager::TotalRoundsCount() { return OverModes(GetNumberOfRoundsPlayed); }
float StatisticsManager::AverageHandPoints() { return Quotient(TotalHandPoints(), TotalHandsCount()); }
float StatisticsManager::AverageCribPoints() { return Quotient(TotalCribPoints(), TotalCribsCount()); }
float StatisticsManager::AveragePlayPoints() { return Quotient(TotalPlayPoints(), TotalRoundsCount()); }

int StatisticsManager::CurrentWinStreak() { return std::max(0, GetStatistic(CURRENT_WIN_STREAK_KEY)); }
int StatisticsManager::CurrentLoseStreak() { return std::max(0, GetStatistic(CURRENT_LOSE_STREAK_KEY)); }
int StatisticsManager::BestWinStreak() { return GetHighScore(BEST_WIN_STREAK_KEY); }
int StatisticsManager::TutorialGamesCount() { return std::max(0, GetStatistic(TUTORIAL_GAME_COUNT)); }
int StatisticsManager::TutorialGamesLost() { return std::max(0, GetStatistic(TUTORIAL_LOSE_COUNT)); }
int StatisticsManager::TutorialGamesWon() { return std::max(0, TutorialGamesCount() - TutorialGamesLost()); }
int StatisticsManager::ChallengesCompleted() { return GetStatistic(CHALLENGES_COMPLETED); }
int StatisticsManager::DailyGoalsCompleted() { return GetStatistic(DAILY_GOALS_COMPLETED); }
int StatisticsManager::AchievementStarsCount() { return GetStatistic(ACHIEVEMENT_STARS_COUNT); }
int StatisticsManager::TotalCoinSpent() { return GetStatistic(TOTAL_COIN_SPENT); }
int StatisticsManager::RmPurchaseCount() { return GetStatistic(TOTAL_RMPURCHASE_COUNT); }
int StatisticsManager::TotalDollarsSpent() { return GetStatistic("PlayerTotalDollarsSpent"); }
int StatisticsManager::PlayerMedals() { return GetStatistic("PlayerMedals"); }
bool StatisticsManager::IsPlayerSpender() {
  return TotalDollarsSpent() >= int64_t{PlayFabManager::TitleData().configuration->settings.SpenderDefinition};
}

int StatisticsManager::BestTournamentGameScore() { return GetHighScore(TOURNAMENT_POINTS_BEST_GAME); }
int StatisticsManager::BestTournamentLeaderboardScore() { return GetHighScore(TOURNAMENT_POINTS_BEST_LEADERBOARD); }
int StatisticsManager::TournamentScoreTotal() { return GetStatistic(TOURNAMENT_POINTS_TOTAL); }
float StatisticsManager::AverageTournamentGameScore() {
  return Quotient(TournamentScoreTotal(), GetStatistic(TOURNAMENT_GAMES_COUNT));
}
float StatisticsManager::AverageTournamentLeaderboardScore() {
  const int uncounted = TournamentManager::PlayerScoreInTournmanet();  // until its result is collected
  return Quotient(TournamentScoreTotal() - uncounted, GetStatistic(TOURNAMENT_COUNT));
}
int StatisticsManager::NumberOfTournamentsFinishedAtPlace(TournamentTopPlaceEnum place) {
  return GetStatistic(PlaceKey(place));
}

static void Count(const char* key, int increment) { Preferences::Set(key, Preferences::Int(key) + increment); }
void StatisticsManager::IncrementInterstitialsWatched(int increment) { Count(INTERSTITIAL_WATCHED, increment); }
void StatisticsManager::IncrementRvWatched(int increment) { Count(RV_WATCHED, increment); }
int StatisticsManager::InterstitialsWatched() { return Preferences::Int(INTERSTITIAL_WATCHED); }
int StatisticsManager::RvWatched() { return Preferences::Int(RV_WATCHED); }

// Kept in millionths; a nudge keeps a sum of tenths from losing its last one.
constexpr double kMillionths = 1e6;
static void Earn(const char* key, double increase) {
  const double sum = Preferences::Int(key) + increase * kMillionths + 1e-6;
  Preferences::Set(key, int(std::min(sum, double(std::numeric_limits<int>::max()))));
}
void StatisticsManager::IncrementInterstitialAdRevenue(double increase) { Earn(AD_REVENUE_INTERSTITIAL, increase); }
void StatisticsManager::IncrementRvAdRevenue(double increase) { Earn(AD_REVENUE_RV, increase); }
void StatisticsManager::IncrementBannerAdRevenue(double increase) { Earn(AD_REVENUE_BANNER, increase); }
double StatisticsManager::AdRevenueInterstitial() { return Preferences::Int(AD_REVENUE_INTERSTITIAL) / kMillionths; }
double StatisticsManager::AdRevenueRewarded() { return Preferences::Int(AD_REVENUE_RV) / kMillionths; }
double StatisticsManager::AdRevenueBanner() { return Preferences::Int(AD_REVENUE_BANNER) / kMillionths; }
double StatisticsManager::AdRevenueTotal() { return AdRevenueInterstitial() + AdRevenueRewarded() + AdRevenueBanner(); }

float StatisticsManager::PercentageForHandScore(int score) {
  static constexpr float HandPercentages[] = {0,      7.89f,  8.67f,  30.55f, 34.48f, 56.60f, 62.02f, 75.77f,
                                              81.58f, 90.18f, 92.90f, 95.79f, 96.11f, 98.49f, 98.60f, 99.28f,
                                              99.34f, 99.78f, 99.87f, 99.87f, 99.89f, 99.95f, 99.96f, 99.97f,
                                              99.97f, 99.97f, 99.97f, 99.97f, 99.99f, 100};
  const auto at = static_cast<size_t>(score);
  return at < std::size(HandPercentages) ? HandPercentages[at] : 0;
}
}
