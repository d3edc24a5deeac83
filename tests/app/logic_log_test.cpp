#include "app/logs/LogicLog.hpp"

#include <gtest/gtest.h>

#include "app/TestFlightUtility.hpp"
#include "base/log.hpp"
#include "base/secrets.hpp"

namespace cribbage {
static const auto& PagesOf(EnumFeatureType type) { return LogicLogManager::Instance().GetLogByType(type); }

TEST(LogicLog, PagesAreKeptInDebugBuildsOnly) {
  engine::TheClock().Set(engine::Utc(std::chrono::hours(9) + std::chrono::minutes(5)));
  ServiceLogCommand::Instance().AddLog("unheard");
  EXPECT_TRUE(PagesOf(EnumFeatureType::service).empty());

  TestFlightUtility::SetIsTestFlightBuildOverride(true);
  ServiceLogCommand::Instance().AddLog("hello", Json{{"a", 1}});
  EXPECT_EQ(PagesOf(EnumFeatureType::service),
            (std::vector<std::string>{"PAGE 1\n\n09:05 : LOG\nhello\n{\n  \"a\": 1\n}"}));
  const std::string longText(LogicLogManager::MAX_LENGTH, 'x');
  ServiceLogCommand::Instance().ErrorInLogic(longText);
  ServiceLogCommand::Instance().RequestError("get", "none");
  ASSERT_EQ(PagesOf(EnumFeatureType::service).size(), 3u);
  EXPECT_EQ(PagesOf(EnumFeatureType::service)[2], "PAGE 3\n\n09:05 : Request Error [get]\nnone");
  LogicLogManager::Instance().CleanLog(EnumFeatureType::service);
  ServiceLogCommand::Instance().AddLog("again");
  EXPECT_TRUE(PagesOf(EnumFeatureType::service).front().starts_with("PAGE 1"));
  EXPECT_TRUE(PagesOf(EnumFeatureType::gamePlay).empty());
}

TEST(LogicLog, NothingThatLogsSomebodyInIsEverWritten) {
  const auto request = *ParseJson(R"({
    "SessionTicket": "secret1", "X-Authorization": "secret2", "CustomId": "secret3", "installationId": "secret4",
    "name": "Ann", "inner": [{"Password": "secret5", "tokens": 3}],
    "body": "{\"accessToken\": \"secret6\", \"level\": 4}", "token": {"deep": "secret7"}})");
  std::string written;
  auto before = Log::SetListener([&](LogKind, const std::string& line) { written += line; }, LogKind::Info);
  TestFlightUtility::SetIsTestFlightBuildOverride(true);
  AuthorizationLogComponent::Instance().SendingRequest("Login", request);
  Log::SetListener(before);
  for (auto& log : {written, PagesOf(EnumFeatureType::authorization).front()}) {
    EXPECT_EQ(log.find("secret"), log.npos) << log;
    for (auto* kept : {"Ann", "tokens", "level", "SessionTicket"}) EXPECT_NE(log.find(kept), log.npos) << kept;
  }
}
}
