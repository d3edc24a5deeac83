#include "ads/AdManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "core/rules/GameBoard.hpp"
#include "goals/ui/ChallengesDialog.hpp"
#include "offers/promotion/CrossPromoController.hpp"
#include "offers/promotion/CrossPromoFullscreenPopupController.hpp"
#include "progression/GameModeUnlockPopupController.hpp"
#include "progression/LevelManager.hpp"
#include "store/PurchaseManager.hpp"
#include "store/StoreManagerDefault.hpp"
#include "store/UIStoreManager.hpp"
#include "store/club/ClubSubscriptionManager.hpp"
#include "tests/engine/run.hpp"
#include "ui/PresentableCanvas.hpp"

// Before anybody has logged in services have little to give, but they never leave a caller waiting.
namespace cribbage {
// Counts the answers; serves as any handler.
struct Answers {
  std::shared_ptr<int> count = std::make_shared<int>(0);
  template <class... A>
  void operator()(A&&...) const {
    ++*count;
  }
};
static engine::Task<> Await(engine::Task<> task, Answers told) {
  co_await task;
  told();
}
static engine::Task<> Await(std::optional<WaitForDialogResult> wait, Answers told) {
  if (wait) co_await engine::Until([wait] { return wait->IsComplete(); });
  told();
}

struct Operation {
  const char* name;
  std::function<void(Answers)> call;
};
#define OPERATION(name, ...)                 \
  {                                          \
    #name, [](Answers told) { __VA_ARGS__; } \
  }
#define AWAITS(name, ...) OPERATION(name, Await(__VA_ARGS__, told).Forget())
static const Operation operations[] = {
    OPERATION(AdManager::ShowIncentivizedAd, AdManager::ShowIncentivizedAd(RewardedAdLocation::OFFER_COINS, told)),
    OPERATION(AdManager::ShowInterstitialAd, AdManager::ShowInterstitialAd(told, InterstitialPlacements::All, true)),
    OPERATION(ChallengesDialog::Show, ChallengesDialog::Show(ChallengesSource::Open, told)),
    OPERATION(PlayFabManager::SetUserData, PlayFabManager::SetUserData({{"key", "value"}}, told)),
    OPERATION(PlayFabManager::ReloadInventory, PlayFabManager::ReloadInventory(told)),
    OPERATION(LevelManager::AddExperience, LevelManager::AddExperience(10, told)),
    OPERATION(PurchaseManager::GetCatalogItem, PurchaseManager::GetCatalogItem("item", told)),
    OPERATION(PurchaseManager::Purchase, PurchaseManager::Purchase("item", "", "", told)),
    OPERATION(UIStoreManager::ShowQuickStore, UIStoreManager::ShowQuickStore("", "", told)->ShowPopup()),
    OPERATION(UIStoreManager::ShowMainStore, UIStoreManager::ShowMainStore(told)->ShowPopup()),
    OPERATION(CrossPromoFullscreenPopupController, CrossPromoFullscreenPopupController(told).ShowPopup()),
    AWAITS(UIStoreManager::ShowPopup, UIStoreManager().ShowPopup()),
    AWAITS(CrossPromoFullscreenPopupController::ShowPopup, CrossPromoFullscreenPopupController().ShowPopup()),
    AWAITS(GameModeUnlockPopupController::ShowPopup, GameModeUnlockPopupController().ShowPopup()),
    AWAITS(StoreManagerDefault::Initialize, StoreManagerDefault().Initialize()),
    AWAITS(ClubSubscriptionManager::Initialize, ClubSubscriptionManager::Initialize()),
    AWAITS(CrossPromoController::Initialize, CrossPromoController::Initialize()),
};

TEST(ServicesWithoutALogin, AnswerOnceWithinTwoFrames) {
  for (auto& [name, call] : operations) {
    const Answers told;
    call(told);
    RunFor(1 / 60.);
    if (auto* dialog = engine::TheWorld().FindFirst<PresentableCanvas>()) dialog->Dismiss();  // the player's part
    RunFor(1 / 60.);
    EXPECT_EQ(*told.count, 1) << name;
  }
}
}
