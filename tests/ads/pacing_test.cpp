#include <gtest/gtest.h>

#include "ads/ABTestReturnToLobbyOfferFrequency.hpp"
#include "ads/InterstitialPacing.hpp"
#include "ads/RVOfferController.hpp"
#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "engine/time.hpp"

namespace cribbage {
using namespace std::chrono;
struct AdPacing : testing::Test {
  std::map<std::string, Json> variables{{"Ads_ShowRoundOverAds", true}};
  engine::Utc now = sys_days(year(2026) / 12 / 30) + 20h;
  void SetUp() override {
    VariableManager::remoteValue = [this](const std::string& key) {
      const auto found = variables.find(key);
      return found == variables.end() ? nullptr : &found->second;
    };
    Pass(0);
  }
  void Pass(double length) { engine::TheClock().Set(now += milliseconds(int64_t(length * 1000))); }
};

// First after 30 s, then every 15 s; away for 900 s is a new session.
TEST_F(AdPacing, LeavesAPauseBetweenAdsThatStandsStillWhileThePlayerIsAway) {
  for (const auto& [away, left] : {std::pair{100., 5.}, {899., 5.}, {900., 30.}, {1000., 30.}}) {
    InterstitialPacing pacing;
    engine::TheClock().Set(now);
    pacing.InitializeAdSettings();
    EXPECT_EQ(pacing.settings.activeInterstitialPlacements, InterstitialPlacements::RoundOver);
    Pass(20);
    EXPECT_FALSE(pacing.MayShow());
    Pass(15);
    EXPECT_TRUE(pacing.MayShow());
    pacing.Displayed();
    Pass(10);
    pacing.SaveExitAdData();
    Pass(away);
    pacing.CheckNewSession();
    EXPECT_NEAR(pacing.adInterstitialTimer, left, .01) << away;
    EXPECT_FALSE(pacing.MayShow());
    Pass(left);
    EXPECT_TRUE(pacing.MayShow()) << away;
    Pass(5000);
  }
}

TEST_F(AdPacing, ReadsThePausesByLevel) {
  struct {
    const char* list;
    int level;
    float seconds;
  } const rows[] = {{"[60, 45, 30]", 1, 60}, {"[60, 45, 30]", 2, 60},
                    {"[60, 45, 30]", 3, 45}, {"[60, 45, 30]", 10, 30},
                    {"[20]", 7, 20},         {"", 3, 30},
                    {"[]", 3, 30},           {"soon", 3, 30}};
  for (auto& row : rows) {
    variables["Ads_FirstShowDelayListInSeconds"] = row.list;
    PlayFabDataStore::sessionInfo().experienceLevel = row.level;
    InterstitialPacing pacing;
    pacing.UpdateParametresByLevel();
    EXPECT_EQ(pacing.adInterstitialTimer, row.seconds) << row.list << " at level " << row.level;
  }
}

struct VideoOffers : AdPacing {
  AppController& controller = *new AppController;
  RVOfferController offers;
  void Read() { offers.InitOfferConfig(RVOfferConfig::Read()); }
  int GamesUntilOffer() {
    for (int games = 0; games < 20; ++games) {
      if (offers.IsAfterGameToLobbyTriggered()) return games;
      NotificationManager::PostNotification(ABTestReturnToLobbyOfferFrequency::GameFinishEvent);
    }
    return -1;
  }
  void SetUp() override {
    AdPacing::SetUp();
    controller.Initialize().Forget();
    controller.UpdateCurrentState(ApplicationState::GameInProgress);
    controller.UpdateCurrentState(ApplicationState::MainMenu);
  }
};

TEST_F(VideoOffers, ComeLessOftenAfterEachRefusal) {
  variables["rvOfferBaseFrequency"] = "2";
  variables["rvOfferRefusalPenalty"] = "[0, 1, 2]";
  Read();
  std::vector<int> games;
  for (int i = 0; i < 5; ++i) {
    games.push_back(GamesUntilOffer());
    offers.ShowOffer();
    i == 3 ? offers.AcceptSuccess() : offers.AcceptDecline();
  }
  EXPECT_EQ(games, (std::vector{2, 2, 3, 4, 2}));
  variables["rvOfferRefusalPenalty"] = "[]";
  Read();
  EXPECT_EQ(GamesUntilOffer(), 2);
}

TEST_F(VideoOffers, CountEachDayAnewAlsoAtTheTurnOfTheYear) {
  variables["rvOfferAppOpen"] = "EverySession";
  variables["rvOfferDailyCap"] = "2";
  Read();
  for (int day = 0; day < 4; ++day, Pass(86400)) {
    for (int i = 0; i < 2; ++i) {
      EXPECT_TRUE(offers.IsApplicationStartTriggered()) << day;
      offers.ShowOffer();
    }
    EXPECT_FALSE(offers.IsApplicationStartTriggered()) << day;
  }
}
}
