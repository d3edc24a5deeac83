#pragma once
#include <string>

#include "base/counted.hpp"

namespace cribbage {
// The data of the achievements' notifications.
// FIXME: only what others read until achievements are built.
class ActiveAchievementItem : public Counted {
 public:
  std::string AchieveID;
  bool IsCompleted = false, IsFinished = false;
};
}
