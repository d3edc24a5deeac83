#include "tests/analytics/analytics.hpp"

namespace cribbage {
struct Analytics : AnalyticsTest {};

struct Names {
  const char *name, *told;  // besides Facebook, which gets all under their own names
};
static constexpr Names names[] = {
    {"FTUE_HowToPlay_Skipp",
     "AppsFlyer tutorial_dialog_skipped, Firebase tutorial_dialog_skipped, Corvane tutorial_dialog_skipped"},
    {"powerup_store_visited",
     "AppsFlyer powerup_store_visited, Firebase powerup_store_visited, Corvane VisitedPowerupStore"},
    {"FTUE_NewGame", "AppsFlyer af_tutorial_completion, Firebase af_tutorial_completion, Corvane CompletedTutorial"},
    {"UsedPowerup", "AppsFlyer used_powerup, Firebase used_powerup, Corvane UsedPowerup"},
    {"ad_rv_completed", "AppsFlyer ad_rv_completed, Firebase ad_rv_completed, Corvane ad_rv_completed"},
    {"ad_rv_completed_5", "AppsFlyer ad_rv_completed_5, Firebase ad_rv_completed_5, Corvane ad_rv_completed_5"},
    {"ad_int_completed", "Firebase ad_int_completed, Corvane ad_int_completed"},
    {"used_powerup_undo", "AppsFlyer used_powerup_undo, Firebase used_powerup_undo"},
    {"currency_spent_muggins",
     "AppsFlyer currency_spent_muggins, Firebase currency_spent_muggins, Corvane currency_spent_muggins"},
    {"eng_CrossPromo_Click", "AppsFlyer eng_CrossPromo_Click"},
    {"Login", "Corvane Login"},
    {"RV_Offer_Result", "Corvane RV_Offer_Result"},
    {"Game_RoundOver_ScoreBreakdownTapped", "Corvane Game_RoundOver_ScoreBreakdownTapped"},
    {"tournament_rank_01", "AppsFlyer tournament_rank_01, Firebase tournament_rank_01, Corvane tournament_rank_01"},
    {"gameplay_game3_win", "AppsFlyer gameplay_game3_win, Firebase gameplay_game3_win, Corvane gameplay_game3_win"},
    {"d0_collectedMedal_2", "AppsFlyer d0_collectedMedal_2, Firebase d0_collectedMedal_2, Corvane d0_collectedMedal_2"},
    {"AB_Test_x", "Corvane AB_Test_x"},
    {"Game_Scoring", ""},
    {"DDNA_x", ""},
};
TEST_F(Analytics, EachServiceHearsWhatConcernsIt) {
  for (auto& [name, told] : names) {
    EventPipeline::LogEvent(name);
    EXPECT_EQ(Told(), fmt::format("Facebook {}{}{}", name, *told ? ", " : "", told));
  }
  EventPipeline::LogEvent("onlyForDDNA_");
  EXPECT_EQ(Told(), "");
}

TEST_F(Analytics, ParametersComeInEachServicesForm) {
  const auto send = [] { AnalyticsManager::LogLevelUp(16); };
  send();
  EXPECT_EQ(Told("Facebook"), R"(fb_mobile_level_achieved{"fb_level":16,"af_level":"16","level":16})");
  send();
  EXPECT_EQ(Told("AppsFlyer"), R"(af_level_achieved{"fb_level":"16","af_level":"16","level":"16"})");
  send();
  EXPECT_EQ(Told("Firebase"), R"(level_up{"level":16,"af_level":"16"})");
  EventPipeline::LogEvent("UsedPowerup", {{"real", 2.5}, {"yes", true}, {"none", nullptr}});
  EXPECT_EQ(Told("Firebase"), R"-(used_powerup{"real":2.5,"yes":"True","none":"(null)"})-");
}

TEST_F(Analytics, OnlyTheNetworkAndTheMakerLearnWhoLogsIn) {
  const auto login = [] { AnalyticsManager::FacebookManager_OnLoginCompleted("id7", "ann@example.com"); };
  login();
  EXPECT_EQ(Told("Facebook"), R"(Login{"provider":"facebook","identifier":"id7","email":"ann@example.com"})");
  std::string logged;
  const auto before = Log::SetListener([&](LogKind, const std::string& line) { logged += line; });
  login();
  Log::SetListener(before);
  EXPECT_NE(logged.find("Login"), logged.npos);
  EXPECT_EQ(logged.find("ann@"), logged.npos);
  EXPECT_EQ(Told("game"), R"(Login{"provider":"facebook","identifier":"***","email":"***"})");
}

TEST_F(Analytics, AServiceThatFailsCostsTheOthersNothing) {
  services::LocalAnalytics::faults["Facebook"] = {.throwsEvery = 1};
  services::LocalAnalytics::faults["AppsFlyer"] = {.throwsEvery = 1};
  AnalyticsManager::AdRewardedVideoCompleted();
  services::LocalAnalytics::faults.clear();
  EXPECT_EQ(Told(), "Firebase ad_rv_completed, Corvane ad_rv_completed");
}
}
