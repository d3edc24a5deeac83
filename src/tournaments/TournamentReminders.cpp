#include "tournaments/TournamentReminders.hpp"

#include "app/NotificationManager.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "base/type_name.hpp"
#include "progression/DailyLaunchStatisticsManager.hpp"
#include "tournaments/TournamentManager.hpp"

namespace cribbage {
using namespace std::chrono_literals;
using std::chrono::days;
using Launches = DailyLaunchStatisticsManager;
using Reminders = TournamentPushNotificationManager;
static const auto& ReminderLog = TournamentLogCommand::Instance();

std::string TournamentPushNotification::ToString() const {
  return fmt::format("{}\nTitle: {}\nMsg: {}\nDate: {}", NotificationID(), title, message, ToIso(scheduledDate));
}
std::string TournamentPushNotification::NotificationID() const {
  return TypeName(typeid(*this)) + (isDebug ? "_debug" : "_notificationID");
}
bool TournamentPushNotification::UpdateNotificationTime(engine::Utc utc) {
  if (utc <= engine::TheClock().UtcNow()) return false;
  scheduledDate = utc;
  return true;
}
void TournamentPushNotification::ChangePushForDebug(engine::Utc date, bool idToDebug) {
  scheduledDate = date;
  isDebug = isDebug || idToDebug;
}

// Old Androids have no such signs.
bool Reminders::WithIcons() {
  static const auto sdkVersion = int(SystemInfoManager::ApiLevel());
  constexpr int kFirstWithSigns = 23;
  return sdkVersion == 0 || sdkVersion >= kFirstWithSigns;
}
std::string Reminders::AddSmilesToText(std::string text, const std::vector<std::string>& smiles) {
  for (size_t i = 0; i < smiles.size(); ++i) {
    const auto place = fmt::format("{{{}}}", i);
    for (size_t at = 0; (at = text.find(place, at)) != text.npos;) {
      const auto sign = WithIcons() ? smiles[i] : "";
      text.replace(at, place.size(), sign);
      at += sign.size();
    }
  }
  return text;
}
static std::optional<engine::Utc> First(const Launches::Times& times) {
  return times.empty() ? std::nullopt : std::optional(times.front());
}
static std::optional<engine::Utc> Last(const Launches::Times& times) {
  return times.empty() ? std::nullopt : std::optional(times.back());
}
engine::Utc Reminders::DetectNotificationTimeBetween(engine::Utc from, engine::Utc to) {
  if (from >= to) return from;
  const auto usual = Last(Launches::ModeChunksBetween(from, to, true));
  const auto median = Last(Launches::MedianChunksBetween(from, to));
  if (usual && median) return std::min(*usual, *median);
  return usual ? *usual : median.value_or(to);
}

namespace {
constexpr auto kPresent = "🎁", kCup = "🏆", kCrown = "👑", kSurprised = "😯", kDizzy = "😵", kAlarm = "🚨",
               kClock = "⏰", kFlash = "⚡️";
using Data = TournamentProviderData;
bool WithCrowns() { return TournamentManager::CrownsData() != nullptr; }
std::string Signed(const char* text, const std::vector<std::string>& signs = {}) {
  return Reminders::AddSmilesToText(text, signs);
}
engine::Utc MidnightAfter(engine::Utc time, int more) {  // of the phone's days
  const auto day = std::chrono::floor<days>(engine::TheClock().ToLocal(time)) + days(more);
  return engine::TheClock().ToUtc(day);
}

class BeforeTheFinish : public TournamentPushNotification {
 public:
  using TournamentPushNotification::TournamentPushNotification;
  bool CheckOnLocalNotification(const Data& data) final {
    finish = data.finishDate;
    return IsFor(data) && UpdateNotificationTime(TimeFor(data));
  }
  bool UpdateNotificationTime(engine::Utc utc) override {
    return utc <= finish && TournamentPushNotification::UpdateNotificationTime(utc);
  }

 private:
  virtual bool IsFor(const Data& data) const = 0;
  virtual engine::Utc TimeFor(const Data& data) const = 0;
  engine::Utc finish{};
};
struct SegmentNotStarted : BeforeTheFinish {
  using BeforeTheFinish::BeforeTheFinish;
  bool IsFor(const Data& data) const override { return !data.joined; }
};
using SegmentNotJoined = SegmentNotStarted;
struct SegmentJoined : BeforeTheFinish {
  using BeforeTheFinish::BeforeTheFinish;
  bool IsFor(const Data& data) const override { return data.joined; }
};
struct SegmentNotCollectedReward : TournamentPushNotification {
  using TournamentPushNotification::TournamentPushNotification;
  bool CheckOnLocalNotification(const Data& data) final { return data.joined && UpdateNotificationTime(TimeFor(data)); }
  virtual engine::Utc TimeFor(const Data& data) const = 0;
};

struct TPNStartingSoon : SegmentNotStarted {
  TPNStartingSoon()
      : SegmentNotStarted(Signed("{0} Weekend Tournament A Few Hours Away!{0}", {kClock}),
                          "Get started straight away for a head start!") {}
  engine::Utc TimeFor(const Data& data) const override {
    const auto from = data.startDate - 4h, to = data.startDate - 90min;
    if (const auto usual = Last(Launches::ModeChunksBetween(from, to, true))) return *usual;
    return Last(Launches::MedianChunksBetween(from, to)).value_or(data.startDate - 2h);
  }
};
struct TPNReminderStart : SegmentNotStarted {
  TPNReminderStart()
      : SegmentNotStarted("Dominate the leaderboard this weekend!",
                          WithCrowns() ? Signed("Your friends will be jealous of your new crown {0}", {kCrown})
                                       : Signed("Your friends will wonder how you got so good! {0}", {kDizzy})) {}
  engine::Utc TimeFor(const Data& data) const override {
    const auto usual = Launches::ModeChunksBetween(data.startDate + 30min, MidnightAfter(data.startDate, 1), false);
    return First(usual).value_or(data.startDate + 90min);
  }
};
struct TPNStarted : SegmentNotStarted {
  TPNStarted()
      : SegmentNotStarted(Signed("{0}PLAY IN THE WEEKEND TOURNAMENT{0}", {WithCrowns() ? kCrown : kCup}),
                          Signed("{0} Join now to get a head start! {0}", {kFlash})) {}
  engine::Utc TimeFor(const Data& data) const override { return data.startDate + 5min; }
};
struct TPNRegistrationWarning : SegmentNotJoined {
  TPNRegistrationWarning()
      : SegmentNotJoined(
            Signed("{0} Tournament Registration Ends Soon {0}", {kAlarm}),
            WithCrowns() ? "Don’t miss out on earning a new crown!" : "Don’t miss out on the chance to win big!") {}
  engine::Utc TimeFor(const Data& data) const override {
    const auto from = MidnightAfter(data.startDate, 1), to = MidnightAfter(data.startDate, 2);
    return First(Launches::ModeChunksBetween(from, to, false)).value_or(data.startDate + days(1));
  }
};
struct TPNReEngage1 : SegmentJoined {
  TPNReEngage1() : SegmentJoined("Someone just passed you on the leaderboard...", "Come on in and fight back!") {}
  engine::Utc TimeFor(const Data& data) const override {
    const auto from = MidnightAfter(data.startDate, 1), to = MidnightAfter(data.startDate, 2);
    return Last(Launches::ModeChunksBetween(from, to, false)).value_or(data.startDate + days(1));
  }
};
struct TPNReEngage2 : SegmentJoined {
  TPNReEngage2()
      : SegmentJoined(Signed("{0} AWOOGA {0} Tournament ends soon!", {kAlarm}),
                      Signed("{0}Last chance to be #1{0} Play now!", {kCup})) {}
  engine::Utc TimeFor(const Data& data) const override {
    const auto to = data.finishDate - 6h;
    return First(Launches::ModeChunksBetween(MidnightAfter(to, 0), to, false)).value_or(data.finishDate - 9h);
  }
};
struct TPNReEngage3 : SegmentJoined {
  TPNReEngage3()
      : SegmentJoined(Signed("{0} {1} TOURNAMENT ENDING SOON {1} {0}", {kAlarm, kClock}),
                      WithCrowns() ? Signed("{0}Last chance to earn more crown points!{0}", {kCrown})
                                   : Signed("{0}Last chance to up your rank!{0}", {kCup})) {}
  engine::Utc TimeFor(const Data& data) const override {
    return Reminders::DetectNotificationTimeBetween(data.finishDate - 5h - 30min, data.finishDate - 1h);
  }
};

struct TPNCompleted : SegmentNotCollectedReward {
  TPNCompleted()
      : SegmentNotCollectedReward(WithCrowns() ? Signed("{0}{1} Tournament Over {0}{1}", {kPresent, kCrown})
                                               : Signed("{0} Tournament Over {0}", {kPresent}),
                                  Signed("{0}Come on in and see how you did!", {kSurprised})) {}
  engine::Utc TimeFor(const Data& data) const override { return data.finishDate + 10min; }
};
engine::Utc FirstCollectReminder(const Data& data) {
  return Reminders::DetectNotificationTimeBetween(data.finishDate + 2h, data.finishDate + 26h);
}
struct TPNCompleteReminder1 : SegmentNotCollectedReward {
  TPNCompleteReminder1()
      : SegmentNotCollectedReward(Signed("{0}{1}{0} COLLECT YOUR PRIZE {0}{1}{0}", {kPresent, kCup}),
                                  "You earned it!") {}
  engine::Utc TimeFor(const Data& data) const override { return FirstCollectReminder(data); }
};
struct TPNCompleteReminder2 : SegmentNotCollectedReward {
  TPNCompleteReminder2()
      : SegmentNotCollectedReward("Don’t forget to collect your reward! ",
                                  WithCrowns() ? Signed("Don’t miss out on what’s yours! {0}", {"", kCrown})
                                               : "Don’t miss out on what’s yours!") {}
  engine::Utc TimeFor(const Data& data) const override {
    return Reminders::DetectNotificationTimeBetween(FirstCollectReminder(data) + 90min, data.finishDate + 26h);
  }
};

template <class... Kinds>
std::vector<Ptr<TournamentPushNotification>> AllOf() {
  return {Ptr<TournamentPushNotification>(New<Kinds>())...};
}
}

std::vector<Ptr<TournamentPushNotification>> Reminders::Notifications() {
  return AllOf<TPNStartingSoon, TPNReminderStart, TPNStarted, TPNRegistrationWarning, TPNReEngage1, TPNReEngage2,
               TPNReEngage3, TPNCompleted, TPNCompleteReminder1, TPNCompleteReminder2>();
}
Reminders::TournamentPushNotificationManager() : reminders(Notifications()) {
  for (const auto occasion : {TournamentNotifications::TOURNAMENT_OUT, TournamentNotifications::TOURNAMENT_JOIN})
    NotificationManager::AddObserver(this, occasion, [this] { UpdatePushNotifications(); });
}
void Reminders::UpdatePushNotifications() {
  const auto* tournament = TournamentManager::TournamentData();
  if (!tournament) return ReminderLog.AddLog("TN:Tournament error - there is none");
  const Data data{tournament->StartDate(), tournament->FinishDate(), TournamentManager::IsJoinedToTournament()};
  ReminderLog.AddLog("TN:Update", fmt::format("{} to {}, {}", ToIso(data.startDate), ToIso(data.finishDate),
                                              data.joined ? "joined" : "not joined"));
  for (auto& reminder : reminders)
    if (reminder->CheckOnLocalNotification(data)) {
      ReminderLog.AddLog(fmt::format("TN:Added next notification {} : {}", reminder->NotificationID(),
                                     ToIso(reminder->ScheduledDate())));
      LocalNotificationManager::AddNotificationObject(reminder);
    } else {
      LocalNotificationManager::RemoveNotificationObject(reminder);
      ReminderLog.AddLog("TN:Remove notification " + reminder->NotificationID());
    }
  LocalNotificationManager::ManualUpdateLocalPushNotifications();
}
std::string Reminders::DebugNotifications(const Data& providerData) {
  std::string text;
  for (auto& reminder : Notifications())
    if (reminder->CheckOnLocalNotification(providerData)) text += "\n\n\n" + reminder->ToString();
  return text;
}
}
