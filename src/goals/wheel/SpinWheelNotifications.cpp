#include "goals/wheel/SpinWheelNotifications.hpp"

#include "base/log.hpp"
#include "base/random.hpp"

namespace cribbage {
Ptr<SpinWheelNotifications> SpinWheelNotifications::Create(engine::Utc scheduleTime) {
  static constexpr std::pair<const char*, const char*> kWords[] = {
      {"🎰 DAILY SPIN 🎰", "Come on in and spin the wheel for a free prize!"},
      {"♠️♦️ FREE SPIN ♣️♥️", "You can collect your DAILY FREE SPIN and earn spectacular prizes!"}};
  auto reminder = New<SpinWheelNotifications>();
  std::tie(reminder->title, reminder->message) = kWords[Rng().Range(0, int(std::size(kWords)))];
  reminder->date = scheduleTime;
  LogInfo("Prepared notifications. Time to add: {}, title: {}, Message: {}", engine::ToIso(scheduleTime),
          reminder->title, reminder->message);
  return reminder;
}
}
