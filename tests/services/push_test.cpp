#include "services/push.hpp"

#include "services/notification_scheduler.hpp"
#include "tests/engine/run.hpp"

namespace services {
TEST(Push, ReachesThisDeviceWhenItIsDue) {
  engine::TheClock().Set(engine::Utc(std::chrono::hours(500000)));
  PushService push;
  const auto send = [&](const std::string& user) {
    push.PostNotification({{"contents", {{"en", "Test Message"}}},
                           {"include_player_ids", {user}},
                           {"send_after", push.SendTime(engine::TheClock().UtcNow() + std::chrono::seconds(30))}});
  };
  send("");
  push.Start("game", {});
  send("somebody else");
  EXPECT_TRUE(TheNotificationScheduler().Scheduled().empty());
  send(push.UserId());
  std::string heard;
  const auto fired = TheNotificationScheduler().fired.Subscribe([&](const auto& message) { heard = message.text; });
  RunFor(28, .1);
  EXPECT_EQ(heard, "");
  RunFor(4, .1);
  EXPECT_EQ(heard, "Test Message");
}
}
