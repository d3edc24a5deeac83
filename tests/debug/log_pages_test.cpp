#include "app/SystemInfoManager.hpp"
#include "app/TestFlightUtility.hpp"
#include "app/logs/LogicLog.hpp"
#include "app/notifications/LocalNotificationManager.hpp"
#include "engine/files.hpp"
#include "engine/preferences.hpp"
#include "tests/debug/Page.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
struct LogPages : testing::Test {
  void SetUp() override { TestFlightUtility::SetIsTestFlightBuildOverride(true); }
  static void Write(EnumFeatureType feature, int lines) {
    for (int i = 0; i < lines; ++i)
      LogicLogManager::Instance().AddGameLog(feature, std::string(1000, 'a' + char(i % 26)));
    engine::TheWorld().Step(.01);
  }
};

TEST_F(LogPages, TurnThroughOneLog) {
  Write(EnumFeatureType::service, 31);
  const Page page("DebugFeaturesLogicConsoleTab");
  const auto shown = [&] { return page.Find("NextClickListener").Get<Button>()->text; };
  std::string turned = shown();
  for (int i = 0; i < 3; ++i) page.Press("NextClickListener"), turned += " " + shown();
  EXPECT_EQ(turned, "1/3 2/3 3/3 1/3");

  page.Press("NextClickListener");
  Write(EnumFeatureType::service, 1);
  Write(EnumFeatureType::gamePlay, 1);
  EXPECT_EQ(shown(), "2/3") << "whoever reads goes on reading";
  page.Press("GamePlay");
  EXPECT_TRUE(page.Text("ConsoleText").starts_with("PAGE 1"));
  EXPECT_FALSE(page.Find("NextClickListener").ActiveSelf());
  page.Press("Service");
  EXPECT_EQ(shown(), "1/3");

  page.Press("CopyLogToClipBoardListener");
  const auto copied = services::TheDevice().clipboard;
  EXPECT_TRUE(copied.starts_with("PAGE 1\n") && copied.find("\nPAGE 3\n") != copied.npos);
  page.Press("SaveToFileListener");
  EXPECT_EQ(engine::ReadFile(engine::DataFolder() / "CribbageLog_Version_1.8.5__Session_0.txt"), copied);

  page.Press("CleanLogClickListener");
  EXPECT_EQ(page.Text("ConsoleText"), "EMPTY");
  Write(EnumFeatureType::service, 1);
  EXPECT_TRUE(page.Text("ConsoleText").starts_with("PAGE 1"));
}

TEST_F(LogPages, OfRemindersEndsWhereItWouldGetTooLong) {
  struct Long : ILocalPushNotifierObject {
    std::string Title() const override { return std::string(20000, 'x'); }
    std::string Message() const override { return {}; }
    std::string NotificationID() const override { return "long"; }
    engine::Utc ScheduledDate() const override { return engine::TheClock().UtcNow() + std::chrono::hours(1); }
  };
  const Page page("DebugLocalPushNotificationConsoleTab");
  LocalNotificationManager::AddNotificationObject(New<Long>());
  EXPECT_TRUE(page.Text("ConsoleText").ends_with("[truncated]"));
}

static void BeAtNoon() {
  engine::TheClock().Set(engine::Utc(std::chrono::sys_days(std::chrono::year(2026) / 3 / 10) + std::chrono::hours(12)));
}
TEST(ReminderTimes, AreReadWithinTheirLimits) {
  BeAtNoon();
  engine::TheClock().SetZone(std::chrono::minutes(120));
  engine::Preferences::Set("_startTournamentDate", "25|-3|40");
  const Page page("DebugConsoleSmartNotification");
  const auto parts = [&](const std::string& picker) {
    std::string texts;
    for (auto* part : {"Hours", "Minutes", "Day"})
      texts += page.Find(picker + "/" + part).Get<TextField>()->Text() + " ";
    return texts;
  };
  EXPECT_EQ(parts("StartTournamentDate"), "25 -3 40 ");
  EXPECT_EQ(parts("FinishTournamentDate"), "0 0 0 ");
  page.Press("ShowNotificationsListener");
  EXPECT_EQ(parts("StartTournamentDate"), "23 0 30 ");
  EXPECT_EQ(page.Text("TfNotification"), "Wrong Date");

  page.Press("SendPushClickListener");
  EXPECT_NE(page.Text("TextPushMessage").find("TPNStartingSoon_debug"), std::string::npos);
  EXPECT_NE(page.Text("TextPushMessage").find("2026-04-09T21:00"), std::string::npos) << "at eleven here";
  EXPECT_NE(LocalNotificationLogManager::Instance().GetLogText().find("04/09/2026 23:00"), std::string::npos);
}

TEST(ReminderTimes, ShowWhatATournamentWouldBring) {
  BeAtNoon();
  const Page page("DebugConsoleSmartNotification");
  page.Type("StartTournamentDate/Day", "1"), page.Type("FinishTournamentDate/Day", "3");
  page.Press("ShowNotificationsListener");
  const auto outside = page.Text("TfNotification");
  page.Find("InTornanment").Get<Toggle>()->Set(true);
  page.Press("ShowNotificationsListener");
  EXPECT_NE(outside.find("TPNStartingSoon"), std::string::npos);
  EXPECT_NE(page.Text("TfNotification").find("TPNReEngage1"), std::string::npos);
  page.Press("TraceModeMedianListener");
  EXPECT_TRUE(page.Text("TfNotification").starts_with("MODE:\n"));
}
}
