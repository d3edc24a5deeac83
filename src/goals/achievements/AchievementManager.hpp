#pragma once
#include <set>

#include "app/Service.hpp"
#include "goals/achievements/ActiveAchievementItem.hpp"

namespace cribbage {
struct Notification;

// The achievements of the player who is logged in. Nothing opens by itself: a reached tier waits to be claimed, and the
// answer of the back end that grants its prize leads to the next one.
class AchievementManager : public IInitializableService {
 public:
  using Items = std::vector<Ptr<ActiveAchievementItem>>;
  engine::Task<> Initialize() override;
  static const Items& ActiveAchievementItems();               // locked ones too
  static ActiveAchievementItem* Find(const std::string& id);  // null for none
  static bool AchievementAvalible() { return !ActiveAchievementItems().empty(); }
  static bool HasAchievementData();  // something has been counted
  static int StarsCollected();
  static void Claimed(const std::string& id, int tier, bool isFirst);  // not first: on another device before

 private:
  void AwaitLogin();
  engine::Routine LoadAchieveData();
  void InitializeAchieveData();
  void CheckAchievementUnlock();
  void Keep(const Notification& notification);
  engine::Routine KeepAtTheEndOfTheFrame();
  void KeepChanged();

  static inline engine::Ref<AchievementManager> Instance;
  Items activeAchievementItems;
  std::set<std::string> changed;  // in this frame
  Subscription login;
};
}
