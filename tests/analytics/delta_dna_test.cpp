#include <gtest/gtest.h>

#include "analytics/providers/DeltaDNAEventFactory.hpp"

namespace cribbage {
static std::string Made(const DeltaDNAEventFactory& factory, const std::string& name, const Json& parameters) {
  const auto event = factory.CreateEvent(name, parameters);
  return event ? event->Name + event->Parameters.dump() : "";
}

struct Transformed {
  const char* name;
  Json parameters;  // null: none
  const char* event;
};
static const Transformed transformed[] = {
    {"Ad_Filled", {{"Time to Fill_x", "3"}}, ""},
    {"Login", {{"provider", "facebook"}}, ""},
    {"FTUE_StartIntroAnimation", nullptr, "ftueStartIntroAnimation{}"},
    {"FTUE_LoginDisplayed", nullptr, "ftueLoginDisplayed{}"},
    {"ftue_skip", nullptr, ""},
    {"ftue_skip", {{"ftueSkipResult", "Skip"}, {"x", nullptr}}, R"(ftue_skip{"ftueSkipResult":"Skip"})"},
    {"ftueProgression", {{"a", 1}}, R"(ftueProgression{"a":1})"},
    {"FTUE_LoginResult",
     {{"Result", "LoginNew"}},
     R"(socialConnect{"socialConnectResult":"LoginNew","socialPlatform":"FACEBOOK","isFirstTimeUserExperience":true})"},
    {"LoginResult",
     {{"Result", "siwa_LoginReturning"}},
     R"(socialConnect{"socialConnectResult":"LoginReturning","socialPlatform":"SIWA","isFirstTimeUserExperience":false})"},
    {"FTUE_LoginResult",
     {{"Result", "Guest"}},
     R"(socialConnect{"socialConnectResult":"Guest","isFirstTimeUserExperience":true})"},
    {"CreatedGame",
     {{"GameType", "Classic"}, {"Difficulty", "Gold"}, {"CountType", "Auto"}, {"GameId", "7"}, {"IsFTUE", false}},
     R"(matchStarted{"isFirstTimeUserExperience":false,"matchID":"7","matchType":"Classic","difficultyString":"Gold","countType":"Auto"})"},
    {"PointDoubler_Used", nullptr, R"(powerUpUsed{"powerUpName":"PointDoubler"})"},
    {"Game_Abandoned", {{"Cause", "Forfeit"}}, R"(matchAbandoned{"matchAbandonCause":"Forfeit"})"},
    {"Challenge_Dialog", {{"trigger", "Open"}}, R"(challengeFinishRecharging{"timeRemaining":0})"},
    {"Challenge_Dialog",
     {{"method", "coins"}, {"timeRemaining", 2}},
     R"(challengeFinishRecharging{"timeRemaining":2,"methodName":"coins"})"},
    {"Difficulty_Unlocked", {{"difficulty", "Gold"}}, R"(difficultyUnlocked{"difficultyString":"Gold"})"},
    {"Ad_InterstitialConsumed", {{"Cause", "Shown"}}, R"(adShow{"adType":"INTERSTITIAL","adSessionCount":0})"},
    {"Ad_InterstitialConsumed", {{"Cause", "Other"}}, ""},
    {"VideoWatched",
     {{"Reward", "Undo"}, {"Result", "watched"}},
     R"(adShow{"adType":"REWARDED_VIDEO","rewardName":"Undo","adSessionCount":0})"},
    {"VideoWatched", {{"Reward", "Undo"}, {"Result", "dismissed"}}, ""},
    {"Store_Visited",
     {{"StoreType", "main"}, {"Result", "abandoned"}},
     R"(storeViewed{"storeType":"main","storeResult":"abandoned"})"},
    {"ReviewMe",
     {{"Trigger", "win"}, {"Result", "PositiveClick"}},
     R"(reviewMe{"reviewMeTrigger":"win","reviewMeResult":"PositiveClick"})"},
    {"Challenge_Started", {{"id", "a"}}, R"(challengeStart{"challengeID":"a"})"},
    {"Challenge_Started", {{"id", 7}}, "challengeStart{}"},
    {"daily_goal_started",
     {{"GoalID", "g"}, {"GoalLength", nullptr}, {"Success", false}},
     R"(dailyGoalStart{"goalID":"g","goalResult":"failed"})"},
    {"FTUE_skill_question", {{"Result", "Beginner"}}, R"(ftueSkillQuestion{"ftueSkillQuestionResult":"Beginner"})"},
    {"Screen_Opened", {{"Screen", "Lobby"}}, R"(uiInteraction{"UIType":"screen","UIAction":"open","UIName":"Lobby"})"},
    {"uiInteraction", {{"UIType", "button"}}, R"(uiInteraction{"UIType":"button"})"},
    {"SkipDetailedScoring", nullptr, "skipDetailedScoring{}"},
    {"DetailedScoreCheckbox", {{"Result", "Enabled"}}, R"(detailedScoreCheckbox{"scoringCheckboxResult":"Enabled"})"},
    {"ScoringOptInDialogAction",
     {{"Result", "DetailedScore"}},
     R"(scoringOptInDialogAction{"scoringOptInDialogResult":"DetailedScore"})"},
    {"DetailedScoreHowToPlayAction",
     {{"Result", "Enable"}},
     R"(detailedScoreHowToPlayAction{"scoringHowToPlayResult":"Enable"})"},
    {"OfferV2Expired", nullptr,
     R"(offersV2{"offersEventType":"Expired","offersOfferType":"Unknown","productID":"Unknown"})"},
    {"OfferV2Purchased",
     {{"Type", "NPO"}, {"Product", "p"}},
     R"(offersV2{"offersEventType":"Purchased","offersOfferType":"NPO","productID":"p"})"},
    {"tournamentOfferPurchased",
     {{"purchaseTimeMinutes", 2.5}},
     R"(tournamentOfferPurchased{"purchaseTimeMinutes":2.5})"},
    {"DailyWheelSpin",
     {{"DailyWheelSpinsAll", 3}, {"DailyWheelRewardedVideoSpin", 1}},
     R"(dailyWheelSpin{"dailyWheelSpinsAll":3,"dailyWheelRewardedVideoSpin":1})"},
    {"DailyWheelRewards", {{"Coins", 20}, {"GoldenHand", 1}}, R"(dailyWheelRewards{"coins":20,"goldenHand":1})"},
    {"Monetize_Club_Offer_Consumed",
     {{"Type", "Resubscribe"},
      {"Result", "Expired"},
      {"Location", nullptr},
      {"PurchaseTime", nullptr},
      {"AdPromoShowCount", nullptr}},
     R"(monetize_Club_ResubPlayerOffer_Consumed{"monetizeClubOfferConsumeResult":"Expired"})"},
    {"CreateNameOutcome", {{"createNameOutcome", "create"}}, R"(createNameOutcome{"createNameOutcome":"create"})"},
    {"Game_RoundOver",
     {{"Hand", 8}, {"Play", 2}},
     R"(roundSummary{"roundCribPoints":0,"roundPlayPoints":2,"roundHandPoints":8,"emojiCount":0})"},
    {"Medals_Earned",
     {{"medalsEarnedCount", 1}, {"medalsEarnedSource", "ChallengeComplete"}},
     R"(medalsEarned{"medalsEarnedCount":1,"medalsEarnedSource":"CHALLENGE_COLLECTED"})"},
    {"matchmakingOutcome", {{"matchmakingSuccess", true}}, R"(matchmakingOutcome{"matchmakingSuccess":true})"},
    {"xpromo_impression",
     {{"Result", "r"}, {"Creative", "c"}, {"Placement", "p"}},
     R"(xpromoImpression{"result":"r","creative":"c","placement":"p"})"},
    {"tutorialPopup", {{"popupResult", "accept"}, {"x", nullptr}}, R"(tutorialPopup{"popupResult":"accept"})"},
};

TEST(DeltaDNA, HasEventsOfItsOwn) {
  const DeltaDNAEventFactory factory;
  for (auto& [name, parameters, event] : transformed) EXPECT_EQ(Made(factory, name, parameters), event) << name;
}

TEST(DeltaDNA, ASkippedChallengeIsReportedOnce) {
  const DeltaDNAEventFactory factory;
  const std::string skipped = Made(factory, "Challenge_Skipped", {{"ChallengeID", "a"}, {"SkipByRv", true}});
  EXPECT_NE(skipped.find(R"("challengeCompletionMethod":"Rv")"), skipped.npos) << skipped;
  EXPECT_EQ(Made(factory, "Challenge_Complete", {{"id", "a"}}), "");
  const std::string played = Made(factory, "Challenge_Complete", {{"id", "b"}});
  EXPECT_NE(played.find(R"("challengeCompletionMethod":"playing")"), played.npos) << played;
}

TEST(DeltaDNA, FailsWhereSomethingNeededIsMissing) {
  const DeltaDNAEventFactory factory;
  EXPECT_ANY_THROW(factory.CreateEvent("CreatedGame", {{"GameType", "Classic"}}));
  EXPECT_ANY_THROW(factory.CreateEvent("Game_Abandoned", nullptr));
  EXPECT_ANY_THROW(factory.CreateEvent("Monetize_Club_Offer_Consumed", {{"Type", "Other"}}));
}
}
