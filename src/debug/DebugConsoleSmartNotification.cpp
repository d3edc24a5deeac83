#include <charconv>

#include "app/SystemInfoManager.hpp"
#include "app/utils/DateUtils.hpp"
#include "base/text.hpp"
#include "debug/TabPanel.hpp"
#include "engine/preferences.hpp"
#include "progression/DailyLaunchStatisticsManager.hpp"
#include "tournaments/TournamentReminders.hpp"

namespace cribbage {
using engine::Utc;
using Launches = DailyLaunchStatisticsManager;

// A time of day here, and in how many days.
class DateTimeEnterComponent : public Component {
 public:
  void UpdateDate(const std::string& saved) {
    const auto parts = base::Split(saved, '|');
    const auto part = [&](size_t i) { return i < parts.size() && !parts[i].empty() ? parts[i] : "0"; };
    hours->SetText(part(0)), minutes->SetText(part(1)), day->SetText(part(2));
  }
  std::string GetDateForSave() const { return fmt::format("{}|{}|{}", hours->Text(), minutes->Text(), day->Text()); }
  Utc GetDate() const {
    const auto today = std::chrono::floor<std::chrono::days>(engine::TheClock().LocalNow());
    const std::chrono::hours hour(CheckOnLimites(*hours, 23));
    const std::chrono::minutes minute(CheckOnLimites(*minutes, 59));
    return engine::TheClock().ToUtc(today + std::chrono::days(CheckOnLimites(*day, 30)) + hour + minute);
  }

  Ref<TextField> hours, minutes, day;
  FIELDS(Component, hours, minutes, day)

 private:
  static int CheckOnLimites(TextField& field, int maxLimit) {
    const std::string& text = field.Text();
    int number = 0;
    const auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || rest != text.data() + text.size()) number = 0;
    number = std::clamp(number, 0, maxLimit);
    field.SetText(std::to_string(number));
    return number;
  }
};
REGISTER(DateTimeEnterComponent)

// When reminders come, and from which launches that follows.
class DebugConsoleSmartNotification : public TabPanel {
 public:
  void AddStatisticLaunch();
  void SaveStatisticsListener() { Launches::SaveCurrentStatistics(); }
  void CleanStatistics();
  void ShowNotificationsListener();
  void TraceModeMedianListener();
  void SaveDefaultDataListener();
  void NextPushClickListener();
  void SendPushClickListener();

  Ref<DateTimeEnterComponent> statisticsDate, startTournamentDate, finishTournamentDate;
  Ref<Toggle> inTornanment;
  Ref<Label> textPushMessage, tfStatistics, tfNotification;
  using Tab = DebugConsoleSmartNotification;
  FIELDS(TabPanel, statisticsDate, startTournamentDate, finishTournamentDate, inTornanment, textPushMessage,
         tfStatistics, tfNotification, &Tab::AddStatisticLaunch, &Tab::SaveStatisticsListener, &Tab::CleanStatistics,
         &Tab::ShowNotificationsListener, &Tab::TraceModeMedianListener, &Tab::SaveDefaultDataListener,
         &Tab::NextPushClickListener, &Tab::SendPushClickListener)

 private:
  void FirstFrame() override;
  void ShowStatistics() { tfStatistics->text = Launches::StatisticsDescription(); }
  void UpdatePushText() { textPushMessage->text = WithoutTags(notifications[index]->ToString()); }
  std::array<std::pair<const char*, DateTimeEnterComponent*>, 3> Pickers() const {
    return {{{"_statisticsDate", statisticsDate.Get()},
             {"_startTournamentDate", startTournamentDate.Get()},
             {"_finishTournamentDate", finishTournamentDate.Get()}}};
  }
  const std::vector<Ptr<TournamentPushNotification>> notifications = TournamentPushNotificationManager::Notifications();
  size_t index = 0;
};
REGISTER(DebugConsoleSmartNotification)

void DebugConsoleSmartNotification::FirstFrame() {
  for (auto& [key, picker] : Pickers()) picker->UpdateDate(engine::Preferences::Text(key));
  tfNotification->text = "";
  ShowStatistics();
  UpdatePushText();
}
void DebugConsoleSmartNotification::SaveDefaultDataListener() {
  for (auto& [key, picker] : Pickers()) engine::Preferences::Set(key, picker->GetDateForSave());
}

void DebugConsoleSmartNotification::AddStatisticLaunch() {
  Launches::AddLaunchStatistics(statisticsDate->GetDate());
  ShowStatistics();
}
void DebugConsoleSmartNotification::CleanStatistics() {
  Launches::CleanStatistics();
  tfStatistics->text = std::to_string(int(SystemInfoManager::ApiLevel()));
}

void DebugConsoleSmartNotification::ShowNotificationsListener() {
  const TournamentProviderData cup{startTournamentDate->GetDate(), finishTournamentDate->GetDate(), inTornanment->on};
  tfNotification->text = cup.startDate < cup.finishDate
                             ? WithoutTags(TournamentPushNotificationManager::DebugNotifications(cup))
                             : "Wrong Date";
}

static std::string TraceText(const Launches::Times& dates) {
  const auto now = engine::TheClock().UtcNow();
  const auto offset = engine::TheClock().ToLocal(now).time_since_epoch() - now.time_since_epoch();
  const double hours = std::chrono::duration<double, std::ratio<3600>>(offset).count();
  std::string text;
  for (const Utc date : dates)
    text += fmt::format("\nRound th {}\nNot round th {}\nUTC {}\nLocal {}", std::nearbyint(hours), hours,
                        DateUtils::DateTimeToString(engine::Local(date.time_since_epoch())),
                        DateUtils::DateTimeToString(engine::Local((date + offset).time_since_epoch())));
  return text;
}
void DebugConsoleSmartNotification::TraceModeMedianListener() {
  const Utc start = startTournamentDate->GetDate(), finish = finishTournamentDate->GetDate();
  tfNotification->text = fmt::format("MODE:\n{}\n\nMODE_LOCAL:\n{}\n\nMEDIAN:\n{}",
                                     TraceText(Launches::ModeChunksBetween(start, finish, true)),
                                     TraceText(Launches::ModeChunksBetween(start, finish, false)),
                                     TraceText(Launches::MedianChunksBetween(start, finish)));
}

void DebugConsoleSmartNotification::NextPushClickListener() {
  index = (index + 1) % notifications.size();
  UpdatePushText();
}
void DebugConsoleSmartNotification::SendPushClickListener() {
  notifications[index]->ChangePushForDebug(startTournamentDate->GetDate(), true);
  LocalNotificationManager::AddNotificationObject(notifications[index]);
  UpdatePushText();
}
}
