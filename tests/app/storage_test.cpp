#include "app/StorageManager.hpp"

#include <gtest/gtest.h>

#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/NotificationManager.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
using engine::Preferences;

struct Storage : testing::Test {
  StorageManager storage;
  void Reload() { NotificationManager::PostNotification(AppController::PlayerChangedNotification); }
  void SetUp() override { storage.Initialize().Forget(); }
};

TEST_F(Storage, ValuesSurviveAReload) {
  EXPECT_EQ(ToText(*StorageManager::LocalValue("sessions")), "{}");
  EXPECT_EQ(StorageManager::LocalValue<int>("count"), 0);
  StorageManager::SetLocalValue("count", 3);
  StorageManager::SetLocalValue("names", std::vector<std::string>{"a", "b"});
  StorageManager::SetLocalValue("none", nullptr);
  StorageManager::SetLocalFlag("FirstRound", true);
  StorageManager::LocalValue("unwritten");
  Reload();
  EXPECT_EQ(StorageManager::LocalValue<int64_t>("count"), 3);
  EXPECT_EQ(StorageManager::LocalValue<std::vector<std::string>>("names").size(), 2u);
  EXPECT_TRUE(StorageManager::LocalFlag("FirstRound"));
  EXPECT_FALSE(StorageManager::LocalFlag("SecondRound"));
  EXPECT_TRUE(StorageManager::HasLocalValues({"x", "none"}));
  EXPECT_EQ(StorageManager::LocalValue<bool>("none"), false);
  StorageManager::ClearLocalValues({"x", "none"});
  Reload();
  EXPECT_FALSE(StorageManager::HasLocalValues({"x", "none"}));
}

TEST_F(Storage, AValueOfAnotherTypeReadsAsTheDefault) {
  StorageManager::SetLocalValue("list", std::vector<int>{1, 2});
  EXPECT_EQ(StorageManager::LocalValue<bool>("list"), false);
  EXPECT_TRUE(StorageManager::LocalValue<std::vector<std::string>>("list").empty());
}

TEST_F(Storage, AValueStaysWhereItIsWhenOthersComeAndGo) {
  StorageManager::SetLocalValue("other", 1);
  StorageManager::SetLocalValue("name", "Ann");
  const Json* name = StorageManager::LocalValue("name");
  for (int i = 0; i < 50; ++i) StorageManager::SetLocalValue("key " + std::to_string(i), i);
  StorageManager::ClearLocalValues({"other"});
  EXPECT_EQ(name, StorageManager::LocalValue("name"));
  EXPECT_EQ(*name, "Ann");
}

TEST_F(Storage, AnUnreadableDocumentIsKeptAside) {
  Preferences::Set("localSettings", "{\"coins\": 5, ");
  Reload();
  EXPECT_FALSE(StorageManager::LocalValue("coins"));
  StorageManager::SetLocalValue("count", 1);
  EXPECT_EQ(Preferences::Text("localSettings.damaged"), "{\"coins\": 5, ");
}

TEST_F(Storage, WhatOlderVersionsLeftIsClearedForGood) {
  Preferences::Set("pendingEvents", R"([{"properties": {"type": "Game"}}, {"properties": {"type": "Session"}}])");
  Preferences::Set("localAppState", R"({"sessions": {"a": 1}, "statistics": {"b": 2}})");
  Reload();
  EXPECT_EQ(StorageManager::PendingAppEvents().size(), 2u);
  EXPECT_EQ(StorageManager::SessionsObject().size() + StorageManager::StatisticsObject().size(), 2u);
  StorageManager::RemoveAppEvents([](const AppEvent& event) { return event.Type() == "Game"; });
  StorageManager::ClearSessionsObject();
  Reload();
  EXPECT_EQ(StorageManager::PendingAppEvents().size(), 1u);
  EXPECT_EQ(StorageManager::SessionsObject().size(), 0u);
  StorageManager::ClearPendingAppEvents();
  StorageManager::ClearStatisticsObject();
  Reload();
  EXPECT_TRUE(StorageManager::PendingAppEvents().empty() && StorageManager::StatisticsObject().empty());
}

TEST_F(Storage, SettingsHaveTheirDefaults) {
  using S = LocalUserSettings;
  EXPECT_EQ(S::CountPlayedGames185Build.Get(), 0);
  EXPECT_EQ(S::GetTestBucket("x"), -1);
  EXPECT_FALSE(S::activeDailyGoal.Get() || S::OverrideSeason() || S::hasHintedProfileStats.Get());
  EXPECT_EQ(S::PreferredLanguage(), DeviceLanguage::Unknown);
  Preferences::Set("PreferredLanguage", 99);
  EXPECT_EQ(S::PreferredLanguage(), DeviceLanguage::Unknown);
  S::activeDailyGoal.Set("");
  EXPECT_EQ(S::activeDailyGoal.Get(), "");
  S::activeDailyGoal.Set({});
  EXPECT_FALSE(Preferences::Has("activeDailyGoal@"));
  Preferences::Set("hasHintedProfileStats@", 2);
  EXPECT_FALSE(S::hasHintedProfileStats.Get());
  S::SetOverrideSeason(SpecialOfferSeason::Fall);
  EXPECT_EQ(S::OverrideSeason(), SpecialOfferSeason::Fall);
}

TEST_F(Storage, LoginsAreRememberedFromOlderVersions) {
  EXPECT_FALSE(LocalUserSettings::HasLoggedInToFacebook());
  EXPECT_TRUE(Preferences::Has("AutoLoginToFacebook"));
  Preferences::Delete("AutoLoginToFacebook");
  StorageManager::SetLocalValue("AutoLoginToFacebook", true);
  EXPECT_TRUE(LocalUserSettings::HasLoggedInToFacebook());
  EXPECT_FALSE(Preferences::Has("AutoLoginToFacebook"));

  const auto& check = LocalUserSettings::newUserCheck;
  EXPECT_FALSE(check.CheckAtNewUser("me"));
  check.InstallPlayFabID.Set("me");
  EXPECT_TRUE(check.CheckAtNewUser("me") && check.IsNewUserFor185Builds.Get());
  EXPECT_FALSE(check.CheckAtNewUser("you") || check.IsNewUserFor185Builds.Get());
}
}
