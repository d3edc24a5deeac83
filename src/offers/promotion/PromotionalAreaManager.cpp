#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "offers/promotion/PromoCards.hpp"
#include "offers/promotion/PromotionalItemsManager.hpp"
#include "offers/promotion/ScrollRectSnapCs.hpp"

namespace cribbage {
namespace {
using NewsItems = PromotionalItemsManager::Items;

// The board with the news.
class PromotionalAreaViewBehaviour : public Component {
 public:
  Ref<Object> contentParent;
  Ref<ScrollRectSnapCs> scrollRect;
  Ref<ScrollPaginationBehaviour> paginationBehaviour;
  FIELDS(Component, contentParent, scrollRect, paginationBehaviour)
  void InitCards(const NewsItems& items) {
    for (auto& item : items) engine::Make<PromotionalCard>(*contentParent).CreatePromotionalCard(item);
    paginationBehaviour->InitPages(int(items.size()));
    scrollRect->PageChangedEvent = [this](int page) { paginationBehaviour->ActivatePage(page); };
  }
};
REGISTER(PromotionalAreaViewBehaviour)

bool AreSame(const NewsItems& some, const NewsItems& others) {
  return std::equal(some.begin(), some.end(), others.begin(), others.end(), [](auto& one, auto& other) {
    return one->PromotionalType == other->PromotionalType && one->Subject() == other->Subject();
  });
}

// Keeps that board in front of the lobby's cards for as long as there are news.
class PromotionalAreaManager : public Component {
 public:
  Ref<Object> parentForView;
  engine::View promotionalAreaViewPrefab{"PromotionalAreaView"};
  FIELDS(Component, parentForView, promotionalAreaViewPrefab)

 private:
  void Created() override {
    NotificationManager::AddObserver(this, Notifications::PromotionalSystemUpdated, &PromotionalAreaManager::Update);
  }
  void Update() {
    const auto items = PromotionalItemsManager::GetPromotionalItems();
    LogInfo("[{0}][GetPromotionalItemsCallback] Was Getted: {1} datas", "PromotionalAreaManager", items.size());
    if (view && AreSame(promotions, items)) return;  // somebody may be reading them
    if (view) view->Owner().Destroy();
    promotions = items;
    if (items.empty()) return;
    auto& made = engine::Make<PromotionalAreaViewBehaviour>(promotionalAreaViewPrefab.name, *parentForView);
    made.Owner().MoveTo(0);
    made.InitCards(items);
    view = made;
  }
  NewsItems promotions;
  Ref<PromotionalAreaViewBehaviour> view;
};
REGISTER(PromotionalAreaManager)
}
}
