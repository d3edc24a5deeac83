#include "ads/AdManager.hpp"
#include "ads/AdUnavailableDialog.hpp"
#include "app/Singletons.hpp"
#include "app/StartArguments.hpp"
#include "services/ads/local_ads.hpp"

namespace cribbage {
template <class E>
static E AnswerOf(std::string word) {
  word.at(0) = char(std::toupper(word.at(0)));
  const int* value = NamesOf(E()).Value(word);
  if (!value) throw std::invalid_argument("ads know no '" + word + "'");
  return E(*value);
}
START_ARGUMENT(ads, "--ads none|slow|silent|broken|consent",
               "nothing to load, late or no answers, no show; or asks for consent") {
  services::LocalAds::state = AnswerOf<services::LocalAdState>(value);
}
START_ARGUMENT(video, "--video watched|closed|none", "answers videos that bring a reward by itself") {
  services::LocalAds::video = AnswerOf<services::VideoAnswer>(value);
}

static engine::Routine ShowOnceLoaded(bool (*load)(), void (*show)()) {
  while (!load()) co_await engine::Seconds(1);
  show();
}
SCREEN(interstitial, "an ad between two rounds") {
  CoroutineHelper::Instance().StartRoutine(
      ShowOnceLoaded(&AdManager::Test_LoadInterstitial, &AdManager::Test_ShowInterstitial));
}
SCREEN(video, "one that brings a reward") {
  CoroutineHelper::Instance().StartRoutine(
      ShowOnceLoaded(&AdManager::Test_LoadRewardedVideo, [] { AdManager::Test_ShowRewardedVideo({}); }));
}
SCREEN(novideo, "there is none to watch") { AdUnavailableDialog::Show({}, {}); }
}
