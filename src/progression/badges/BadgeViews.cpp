#include "progression/badges/BadgeViews.hpp"

#include "goals/achievements/AchievementItemBlock.hpp"
#include "progression/profile/PlayerPortraitItem.hpp"

namespace cribbage {
REGISTER(ChallengesViewObject)
REGISTER(NavigationViewObject)

void BreadcrumbBaseViewObject::ListFields(engine::FieldList& fields) {
  static const std::vector<std::string> names{"badge"};
  Component::ListFields(fields);
  fields.Add(names, breadcrumpView);
}

void BreadcrumbBaseViewObject::SetBreadcrumbState(bool state) {
  try {
    breadcrumpView->SetActive(state);
  } catch (const std::exception& error) {
    const auto* parent = Owner().Parent();
    LogError("Object name={}. parentName = {} Has Error {}", Owner().name, parent ? parent->name : "", error.what());
  }
}
void BreadcrumbBaseViewObject::Enabled() {
  if (BreadcrumbController::BreadcrumbAvalible())
    subscription = BreadcrumbController::OnUpdateBredcrumbCount().Subscribe([this] {
      if (Alive()) UpdateData();
    });
}

void CountingViewObject::ListFields(engine::FieldList& fields) {
  static const std::vector<std::string> names{"count"};
  BreadcrumbBaseViewObject::ListFields(fields);
  fields.Add(names, Optional(eventCountText));
}
void CountingViewObject::UpdateData() {
  const int count = BreadcrumbController::BreadcrumbCountByType(BredcrumbType());
  SetBreadcrumbState(count != 0);
  if (eventCountText) eventCountText->text = std::to_string(count);
}

// Marks one item, whose id it takes from the block that it stands in.
template <class Block, std::string Block::*id, BredcrumbEventType type>
class ItemViewObject : public BreadcrumbBaseViewObject {
  std::vector<BredcrumbEventType> BredcrumbType() const override { return {type}; }
  std::string NotificationObjectID() const override {
    const auto* block = this->Owner().template GetInParents<Block>();
    return block ? block->*id : std::string();
  }
  void UpdateData() override {
    SetBreadcrumbState(BreadcrumbController::BreadcrumbAvailableByTypeAndId(type, NotificationObjectID()));
  }
};
#define ITEM_BADGE(Name, Block, id, type)                                             \
  class Name : public ItemViewObject<Block, &Block::id, BredcrumbEventType::type> {}; \
  REGISTER(Name)
ITEM_BADGE(ActionAchievementBreadcrumbViewObject, AchievementItemBlock, achieveID, ActionAchieve)
ITEM_BADGE(NewAchievementViewObject, AchievementItemBlock, achieveID, NewAchieveItem)
ITEM_BADGE(NewAvatarViewObject, PlayerPortraitItem, ItemId, NewAvatarItem)
ITEM_BADGE(NewFrameViewObject, PlayerPortraitItem, ItemId, NewFrameItem)
#undef ITEM_BADGE
}
