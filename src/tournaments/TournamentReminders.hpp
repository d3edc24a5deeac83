#pragma once
#include "app/notifications/LocalNotificationManager.hpp"

namespace cribbage {
// A tournament as the reminders see it.
struct TournamentProviderData {
  engine::Utc startDate{}, finishDate{};
  bool joined = false;
};

// A word about the tournament, at a time when this player usually opens the game.
class TournamentPushNotification : public ILocalPushNotifierObject {
 public:
  TournamentPushNotification(std::string title, std::string message)
      : title(std::move(title)), message(std::move(message)) {}
  std::string ToString() const;
  std::string Title() const override { return title; }
  std::string Message() const override { return message; }
  std::string Ticker() const override { return "Tournament"; }
  engine::Utc ScheduledDate() const override { return scheduledDate; }
  std::string NotificationID() const override;
  // Whether it is for this player; its date is set then.
  virtual bool CheckOnLocalNotification(const TournamentProviderData& data) = 0;
  virtual bool UpdateNotificationTime(engine::Utc utc);
  void ChangePushForDebug(engine::Utc date, bool idToDebug);

 private:
  std::string title, message;
  engine::Utc scheduledDate{};
  bool isDebug = false;
};

class TournamentPushNotificationManager : public SingleToneClass<TournamentPushNotificationManager>,
                                          public engine::Living {
 public:
  TournamentPushNotificationManager();
  void UpdatePushNotifications();
  static std::string DebugNotifications(const TournamentProviderData& providerData);
  static std::vector<Ptr<TournamentPushNotification>> Notifications();  // new ones, always in the same order

  static bool WithIcons();
  static std::string AddSmilesToText(std::string text, const std::vector<std::string>& smiles);
  static engine::Utc DetectNotificationTimeBetween(engine::Utc from, engine::Utc to);

 private:
  std::vector<Ptr<TournamentPushNotification>> reminders;
};
}
