#pragma once
#include <map>

#include "app/Service.hpp"
#include "base/archive.hpp"
#include "base/event.hpp"

namespace cribbage {
struct Notification;
ENUMERATION(BredcrumbEventType, ChallengeComplete, ChallengeNew, NavigationProfile, ActionAchieve, NewAchieveItem,
            NewAvatarItem, NewFrameItem)

// Knows what is new, and so deserves a badge: ids by kind, learnt from the features' notifications.
class BreadcrumbController : public IInitializableService {
 public:
  using Type = BredcrumbEventType;
  using Ids = std::vector<std::string>;
  static constexpr int minValueForShow = 9;  // no badge shows more
  static constexpr std::string_view activeDailyGoalId = "breadcrumbDailyGoalComplete",
                                    activChallengeId = "breadcrumbChallengeComplete",
                                    playerPrefasSaveDataKey = "playerPrefasSaveDataKey";
  static Event<>& OnUpdateBredcrumbCount();

  engine::Task<> Initialize() override;
  static bool BreadcrumbAvalible();
  static int BreadcrumbCountByType(const std::vector<Type>& types);
  static bool BreadcrumbAvailableByTypeAndId(Type type, std::string_view eventID);
  static void AddBreadcrumbValue(Type type, std::string_view id);
  static void RemoveBreadcrumbValue(Type type, std::string_view id);
  static void UpdateBreadcrumbCount(Type type);

 private:
  static void Set(Type type, std::string_view id, bool isNew) {
    isNew ? AddBreadcrumbValue(type, id) : RemoveBreadcrumbValue(type, id);
  }
  static void OnChallenge(const Notification& notification);
  static void OnDailyGoal(const Notification& notification);
  static void OnAchievement(const Notification& notification);
  static void SaveBreadcrumbDictionary(Type type);
  static std::map<Type, Ids>& breadcrumbTrackingList();
};
}
