#include "ads/LocalVideos.hpp"

#include "app/NotificationManager.hpp"
#include "app/StartArguments.hpp"
#include "base/log.hpp"
#include "services/phone_sheet.hpp"

namespace cribbage {
START_ARGUMENT(video, "--video watched|closed|none", "answers videos that bring a reward by itself") {
  using enum LocalVideos::Answer;
  const std::map<std::string, LocalVideos::Answer> answers{{"watched", Watched}, {"closed", Closed}, {"none", None}};
  LocalVideos::answer = answers.at(value);
}

static constexpr auto kWatched = "watched";

static engine::Routine CountDown(services::PhoneSheet& sheet) {
  for (int left = 3; left > 0; --left) {
    sheet.text->text = fmt::format("The reward is yours in {} s.", left);
    co_await engine::RealSeconds(1);
  }
  sheet.Finish(kWatched);
}

static engine::Task<> Play(std::function<void(bool watched, int count)> handler) {
  auto& sheet = services::PhoneSheet::Open({.title = "A short video", .buttons = {"Close"}});
  const auto result = sheet.Result();
  sheet.StartRoutine(CountDown(sheet));
  NotificationManager::PostNotification(AdManager::RewardedVideoDisplayed);
  bool watched = false;
  try {
    watched = co_await result == kWatched;
  } catch (const engine::Cancelled&) {
  }
  NotificationManager::PostNotification(AdManager::RewardedVideoDismissed);
  handler(watched, 1);
}

void LocalVideos::Show(RewardedAdLocation, std::function<void(bool watched, int count)> handler) {
  if (answer == Answer::Ask) return Play(std::move(handler)).Forget();
  handler(answer == Answer::Watched, 1);
}
}
