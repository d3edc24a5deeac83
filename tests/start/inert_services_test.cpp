#include <fstream>
#include <regex>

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

// Services that are still inert have nothing to give, but they never leave a caller waiting.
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
    AWAITS(InertPopup::ShowPopup, GameModeUnlockPopupController().ShowPopup()),
    AWAITS(ReadyService::Initialize, StoreManagerDefault().Initialize()),
    AWAITS(ClubSubscriptionManager::Initialize, ClubSubscriptionManager::Initialize()),
    AWAITS(CrossPromoController::Initialize, CrossPromoController::Initialize()),
    {"ChallengeManager::EnumerateActiveChallenges", {}},  // there are none, and nobody waits
    {"CorvaneAnalyticsManager::Initialize", {}},          // not inert: it logs in to the cloud
};

TEST(InertServices, AnswerOnceWithinTwoFrames) {
  for (auto& [name, call] : operations) {
    if (!call) continue;
    const Answers told;
    call(told);
    RunFor(1 / 60.);
    if (auto* dialog = engine::TheWorld().FindFirst<PresentableCanvas>()) dialog->Dismiss();  // the player's part
    RunFor(1 / 60.);
    EXPECT_EQ(*told.count, 1) << name;
  }
}

// Every operation that takes a handler, or returns a task or a dialog's wait, in the headers that are marked inert.
static std::set<std::string> DeclaredOperations(std::string header) {
  header = std::regex_replace(header, std::regex("//.*"), "");
  header = std::regex_replace(header, std::regex(R"(std::function<void\([^()]*\)>)"), "Handler");
  const std::regex part(R"(\n(?:class|struct) (\w+)[^;{}]*\{|([\w:<>]+) (\w+)\(([^()]*)\))");
  std::set<std::string> found;
  std::string type;
  for (std::sregex_iterator at(header.begin(), header.end(), part), end; at != end; ++at) {
    const auto& match = *at;
    const bool answers = match[4].str().find("Handler") != std::string::npos ||
                         std::regex_search(match[2].str(), std::regex("Task<|WaitForDialogResult"));
    if (match[1].matched) type = match[1];
    const bool isPromise = match.suffix().str().starts_with(" = 0");  // for others to keep
    if (answers && !isPromise && match[3] != type) found.insert(type + "::" + match[3].str());
  }
  return found;
}

TEST(InertServices, HaveAllTheirOperationsInTheTable) {
  std::set<std::string> known, missing;
  for (auto& operation : operations) known.insert(operation.name);
  for (auto& entry : std::filesystem::recursive_directory_iterator("src")) {
    const auto path = entry.path().string();
    if (entry.path().extension() != ".hpp" || path.find("/table/game/") != path.npos) continue;
    std::ifstream file(path);
    const std::string text(std::istreambuf_iterator<char>(file), {});
    if (text.find("FIXME:") == text.npos) continue;
    for (auto& name : DeclaredOperations(text))
      if (!known.contains(name)) missing.insert(name);
  }
  EXPECT_EQ(missing, std::set<std::string>()) << "add them to the operations above";
}
}
