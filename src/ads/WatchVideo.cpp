/*
 * Plays a rewarded video at once when one is there, and otherwise loads one behind an overlay and
 * looks again after a short wait. Either way the result ends in Answer, which pays before it tells
 * the screen.
 */
#include "ads/WatchVideo.hpp"

#include "ads/AdUnavailableDialog.hpp"
#include "app/Singletons.hpp"
#include "app/logs/LogicLog.hpp"
#include "base/log.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
static void Answer(const VideoAnswers& answers, bool watched) {
  // Guarded separately, so that a failing reward doesn't keep `shown` from being called.
  if (watched && answers.earned) Guarded("reward of a video", answers.earned);
  if (answers.shown) Guarded("end of a video", [&] { answers.shown(watched); });
}
static void Play(RewardedAdLocation place, VideoAnswers answers) {
  // A network that answers twice pays once.
  const auto waiting = std::make_shared<std::optional<VideoAnswers>>(std::move(answers));
  AdManager::ShowIncentivizedAd(place, [waiting](bool watched, int) {
    // The exchange leaves the shared optional empty, so a second answer finds nothing to call.
    if (const auto answers = std::exchange(*waiting, {})) Answer(*answers, watched);
  });
}

// Takes its arguments by value, because the routine runs on after WatchVideo has returned.
static engine::Routine Await(RewardedAdLocation place, VideoAnswers answers) {
  constexpr double kPatience = 2;
  const auto overlay = ActivityOverlay::Show();
  ServiceLogCommand::Instance().AddLog("Start Loading Reward AD");
  AdManager::LoadRewardedVideo(place);
  co_await engine::Seconds(kPatience);
  if (overlay) overlay->Dismiss();
  const bool isThere = AdManager::HasIncentivizedAd(place);
  ServiceLogCommand::Instance().AddLog(fmt::format("Reward AD is Avalible {}", isThere));
  if (answers.waited) answers.waited(isThere);
  if (isThere) co_return Play(place, std::move(answers));
  // Trying again starts from the top with the same answers, so `waited` can be called once more.
  AdUnavailableDialog::Show([answers] { Answer(answers, false); }, [=] { WatchVideo(place, answers); });
}

void WatchVideo(RewardedAdLocation place, VideoAnswers answers) {
  if (AdManager::HasIncentivizedAd(place)) return Play(place, std::move(answers));
  CoroutineHelper::Instance().StartRoutine(Await(place, std::move(answers)));
}
}
