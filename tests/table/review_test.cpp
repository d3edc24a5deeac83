#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerData.hpp"
#include "app/PurchaseNotices.hpp"
#include "app/SessionManager.hpp"
#include "app/StorageManager.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabManager.hpp"
#include "engine/preferences.hpp"
#include "engine/robot.hpp"
#include "services/browser.hpp"
#include "services/device.hpp"
#include "start/AppGameServices.hpp"
#include "table/lobby/MainMenuController.hpp"
#include "table/lobby/ReviewManager.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
struct Reviews : testing::Test {
  StorageManager storage;
  std::deque<SessionManager> sessions;
  std::deque<ReviewManager> reviews;
  engine::Robot robot;
  void SetUp() override {
    storage.Initialize().Forget();
    MainMenuController::hasBeenDisplayed = true;
    SetLevel(4);
  }
  static void SetLevel(int level) { PlayFabManager::UpdateExperience(level, 0); }
  // What a session after an update begins with.
  void Update(const std::string& version) {
    services::TheDevice().facts.bundleVersion = version;
    sessions.emplace_back().Initialize().Forget();
    reviews.emplace_back().Initialize().Forget();
  }
  bool Answer(const std::string& first, const std::string& second) {
    int told = 0;
    if (!ReviewManager::ShowReview([&](bool) { ++told; })) return false;
    robot.WaitFor(first);
    robot.Press(first);
    robot.WaitFor(second);
    robot.Wait(.3);
    robot.Press(second);
    EXPECT_EQ(told, 1) << second;
    robot.Wait(1);
    return true;
  }
};

TEST_F(Reviews, AreAskedForOnceALevelUntilPutOffFourTimes) {
  Update("1.0");
  SetLevel(3);
  EXPECT_FALSE(ReviewManager::ShouldShowReview());
  for (int level = 4; level < 8; ++level) {
    SetLevel(level);
    EXPECT_TRUE(Answer("Fun", "Later")) << level;
    EXPECT_FALSE(ReviewManager::ShouldShowReview());
  }
  SetLevel(8);
  EXPECT_FALSE(ReviewManager::ShouldShowReview());
  Update("1.1");
  EXPECT_TRUE(Answer("Fun", "Rate"));
  EXPECT_EQ(services::LastOpenedAddress(), ReviewManager::ReviewURL());
  SetLevel(9);
  EXPECT_FALSE(ReviewManager::ShouldShowReview());
  Update("1.2");
  EXPECT_TRUE(ReviewManager::ShouldShowReview());
}

TEST_F(Reviews, AreDueAfterAPurchaseWithMoney) {
  Update("1.0");
  Post(PurchaseCompleted, {});
  EXPECT_FALSE(ReviewManager::ShowOnNextOpportunity());
  Post(ProductPurchased, {});
  EXPECT_TRUE(ReviewManager::ShowOnNextOpportunity());
  EXPECT_EQ(ReviewManager::TriggerName(), "PurchasedIAP");
}

TEST_F(Reviews, LeaveTheUnhappyAloneForGood) {
  services::TheDevice().facts.platform = services::RuntimePlatform::Editor;
  EXPECT_TRUE(Answer("NoFun", "Survey"));
  EXPECT_EQ(services::LastOpenedAddress(), ReviewManager::SurveyURL() + "?");
  Update("2.0");
  Update("3.0");
  SetLevel(20);
  EXPECT_FALSE(ReviewManager::ShouldShowReview());
  NotificationManager::PostNotification(Notifications::FreeStoreAdWatched);
  EXPECT_FALSE(ReviewManager::ShowOnNextOpportunity());
}

TEST_F(Reviews, AreAnsweredForAllDevicesOfAPlayer) {
  EXPECT_TRUE(Answer("Fun", "Rate"));
  SetLevel(5);
  PlayFabDataStore::Save();
  for (auto key : {"rm:lastReviewedVersion", "rm:lastLevelDisplayed"})
    engine::Preferences::Delete(PlayerData::KeyOf(key));  // as another device has them
  PlayerData::BeginAnew();
  EXPECT_FALSE(ReviewManager::ShouldShowReview());
  PlayerData::ForgetAccount();
  SetLevel(5);
  EXPECT_TRUE(ReviewManager::ShouldShowReview()) << "this player hasn't been asked";
}

TEST_F(Reviews, RememberWhatMadeThePlayerHappy) {
  Update("1.0");
  EXPECT_EQ(ReviewManager::TriggerName(), "Unknown");
  NotificationManager::PostNotification(Notifications::FreeStoreAdWatched);
  EXPECT_EQ(ReviewManager::TriggerName(), "WatchedVideoAd");
  for (int i = 0; i < 50; ++i)
    NotificationManager::PostNotification(Notifications::ChallengeCollected);  // every other one counts
  EXPECT_EQ(ReviewManager::TriggerName(), "MedalCollected");
  EXPECT_TRUE(Answer("Fun", "Later"));
  EXPECT_EQ(ReviewManager::TriggerName(), "Unknown");
}
}
