#include "goals/ReEngageEventsNotificationManager.hpp"

#include <charconv>

#include "app/PlayerRecord.hpp"
#include "app/notifications/LocalNotificationManager.hpp"
#include "app/utils/LocalTicks.hpp"
#include "base/random.hpp"
#include "base/text.hpp"
#include "progression/DailyLaunchStatisticsManager.hpp"

namespace cribbage {
using engine::Local;
using engine::TheClock;
static PlayerRecord<std::vector<int64_t>> scheduled{"spe:ScheduledNotifications"};  // in local ticks

static int DaysFrom(const std::string& text) {
  int days = 0;
  const auto* end = text.data() + text.size();
  if (const auto read = std::from_chars(text.data(), end, days); read.ec != std::errc() || read.ptr != end)
    throw std::invalid_argument("'" + text + "' isn't a number of days");
  return days;
}
ActivityDaysConfiguration::ActivityDaysConfiguration(const std::string& text) {
  for (auto& group : base::Split(text, '+')) {
    auto& delay = groups.emplace_back();
    for (auto& days : base::Split(group, ',')) delay.days.push_back(DaysFrom(days));
  }
}
int ActivityDaysConfiguration::RandomDelay::GetDelayDays() const {
  return days[size_t(Rng().Range(0, int(days.size())))];
}
std::vector<int> ActivityDaysConfiguration::GetDelays() const {
  std::vector<int> delays;
  for (auto& group : groups) delays.push_back(group.GetDelayDays());
  return delays;
}

namespace {
class LocalSinglePlayerEventsNotification : public ILocalPushNotifierObject {
 public:
  LocalSinglePlayerEventsNotification(std::string id, engine::Utc date) : id(std::move(id)), date(date) {}
  std::string Title() const override { return OneOf("😱NEW EVENT TODAY!😱", "🔥NEW EVENT!🔥"); }
  std::string Message() const override {
    return OneOf("The earlier you join, the more you get for free!",
                 "Earn more all day! Leveling up was never so easy!");
  }
  std::string Ticker() const override { return "LocalSinglePlayerEventsNotification"; }
  engine::Utc ScheduledDate() const override { return date; }
  std::string NotificationID() const override { return id; }

 private:
  static std::string OneOf(const char* first, const char* second) { return Rng().Range(0, 2) == 0 ? first : second; }
  std::string id;
  engine::Utc date;
};
}

void ReEngageEventsNotificationManager::ScheduleNotifications(const ActivityDaysConfiguration& configuration,
                                                              int startingIndex) {
  constexpr float kEarlyPlayers = .25f;
  Times times;
  auto day = TheClock().UtcNow();
  for (int i = 0; i < MAX_SCHEDULED_NOTIFICATIONS; ++i) {
    const auto delays = configuration.GetDelays();
    day += std::chrono::days(delays.at(size_t(startingIndex + i) % delays.size()));
    const auto time = DailyLaunchStatisticsManager::PercentileChunk(day, kEarlyPlayers);
    LocalNotificationManager::AddNotificationObject(
        New<LocalSinglePlayerEventsNotification>(fmt::format("ReEngageEventsNotificationManager-{}", i), time));
    times.push_back(TheClock().ToLocal(time));
  }
  SetScheduledNotificationsDateTimes(times);
}

ReEngageEventsNotificationManager::Times ReEngageEventsNotificationManager::ScheduledNotificationsDateTimes() {
  Times times;
  for (const auto each : *scheduled) times.push_back(LocalTicks::TimeOf(each));
  return times;
}
void ReEngageEventsNotificationManager::SetScheduledNotificationsDateTimes(const Times& times) {
  std::vector<int64_t> ticks;
  for (const auto time : times) ticks.push_back(LocalTicks::Of(time));
  scheduled.Set(std::move(ticks));
}
bool ReEngageEventsNotificationManager::IsNotificationMissedToday() {
  const auto day = [](Local time) { return std::chrono::floor<std::chrono::days>(time); };
  const auto now = TheClock().LocalNow();
  return std::ranges::any_of(ScheduledNotificationsDateTimes(),
                             [&](Local time) { return time < now && day(time) == day(now); });
}
Local ReEngageEventsNotificationManager::NextNotification() {
  const auto times = ScheduledNotificationsDateTimes();
  return times.empty() ? LocalTicks::TimeOf(0) : times.front();
}
bool ReEngageEventsNotificationManager::IsAnyNotificationMissed() { return NextNotification() < TheClock().LocalNow(); }
}
