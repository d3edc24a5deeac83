#pragma once
#include "ads/AdManager.hpp"

namespace cribbage {
// Stands in for a network of videos: the phone counts three seconds down, and can be closed before.
// FIXME: the ads will replace it.
class LocalVideos : public RewardedVideos {
 public:
  enum class Answer { Ask, Watched, Closed, None };
  static inline Answer answer = Answer::Ask;  // of itself: the start argument --video
  bool IsReady(RewardedAdLocation) override { return answer != Answer::None; }
  void Load(RewardedAdLocation) override {}
  void Show(RewardedAdLocation location, std::function<void(bool watched, int count)> handler) override;
};
}
