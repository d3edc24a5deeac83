#pragma once
#include <functional>
#include <string>

#include "base/date.hpp"
#include "core/rules/Enums.hpp"
#include "core/rules/LeagueType.hpp"

namespace cribbage {
class GameBoard;
ENUMERATION(TournamentTopPlaceEnum, None, Gold, Silver, Bronze)

// What the player has done so far. It follows him to other devices, but for the counts of advertisements.
struct StatisticsManager {
  static inline Utc CreatedDate{};  // of the account

  static void RecordGameStatistics(const GameBoard& board);
  static void RecordRound(GameMode gameMode, int difficulty, int playPoints, int cribPoints, int handPoints,
                          bool hadCrib);
  static void SetLastGameState(bool won);
  static void RecordTournamentGameStats(int tourneyPointsEarned);
  static void RecordTournamentStats(int tourneyPointsEarned, TournamentTopPlaceEnum place);
  static void IncrementChallengesCompleted();
  static void IncrementDailyGoalsCompleted();
  static void IncrementAchievementStars(int count);
  static void IncrementCoinSpent(int count);
  static void IncrementRmPurchaseCount(int count);
  static void IncrementInterstitialsWatched(int increment);
  static void IncrementRvWatched(int increment);
  static void IncrementInterstitialAdRevenue(double increase);
  static void IncrementRvAdRevenue(double increase);
  static void IncrementBannerAdRevenue(double increase);

  static std::string StatisticKey(GameMode gameMode, LeagueType league, StatisticType type);
  static int GetStatistic(const std::string& key);
  static int GetHighScore(const std::string& key);
  static int GetStatistic(GameMode gameMode, LeagueType league, StatisticType type);
  static int GetStatistic(GameMode gameMode, int difficulty, StatisticType type);
  static int GetWinOrLossCount(GameMode gameMode, LeagueType league, bool win);
  // Weighted: a skunk counts twice, a double skunk three times.
  static int GetWinLossStatistic(GameMode gameMode, int difficulty, bool win);
  static int GetCompletedGameCount(GameMode gameMode);
  static int GetTotalGamesWon(GameMode gameMode);
  static int GetTotalGamesLost(GameMode gameMode);
  static int GetTotalGamesWonSkunk(GameMode gameMode);
  static int GetTotalGamesWonDoubleSkunk(GameMode gameMode);
  static int GetNumberOfCribsPlayed(GameMode gameMode);
  static int GetNumberOfHandsPlayed(GameMode gameMode);
  static int GetNumberOfRoundsPlayed(GameMode gameMode);
  static int GetTotalHandPoints(GameMode gameMode);
  static int GetTotalCribPoints(GameMode gameMode);
  static int GetTotalPlayPoints(GameMode gameMode);
  static int GetGameCountByLeague(LeagueType league);
  static float GetWinRate(LeagueType league);
  static float PercentageForHandScore(int score);  // how many of all hands are worth less

  static int TotalGameCount();
  static int TotalGamesWon();
  static int TotalGamesLost();
  static int TotalGamesWonSkunk();
  static int TotalGamesWonDoubleSkunk();
  static float WinRate();
  static int TotalHandPoints();
  static int TotalHandsCount();
  static int TotalCribPoints();
  static int TotalCribsCount();
  static int TotalPlayPoints();
  static int TotalRoundsCount();
  static float AverageHandPoints();
  static float AverageCribPoints();
  static float AveragePlayPoints();
  static int CurrentWinStreak();
  static int CurrentLoseStreak();
  static int BestWinStreak();
  static int TutorialGamesCount();  // of the first game, which counts among the others too
  static int TutorialGamesLost();
  static int TutorialGamesWon();
  static int ChallengesCompleted();
  static int DailyGoalsCompleted();
  static int AchievementStarsCount();
  static int TotalCoinSpent();
  static int RmPurchaseCount();
  static int TotalDollarsSpent();
  static int PlayerMedals();
  static bool IsPlayerSpender();
  static int BestTournamentGameScore();
  static int BestTournamentLeaderboardScore();
  static int TournamentScoreTotal();
  static float AverageTournamentGameScore();
  static float AverageTournamentLeaderboardScore();
  static int NumberOfTournamentsFinishedAtPlace(TournamentTopPlaceEnum place);
  static int InterstitialsWatched();
  static int RvWatched();
  static double AdRevenueInterstitial();
  static double AdRevenueRewarded();
  static double AdRevenueBanner();
  static double AdRevenueTotal();
};
}
