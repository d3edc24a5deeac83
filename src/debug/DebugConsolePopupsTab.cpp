#include "backend/PlayFabManager.hpp"
#include "backend/auth/FacebookLoginPrompt.hpp"
#include "base/guid.hpp"
#include "debug/DialogPage.hpp"
#include "goals/rewards/CollectRewardCanvas.hpp"
#include "goals/ui/ChallengeFeedbackDialog.hpp"
#include "offers/XPBonusTimedOfferDialog.hpp"
#include "progression/LevelManager.hpp"
#include "progression/ui/DifficultyUnlockedDialog.hpp"
#include "progression/ui/GoldenHandTutorialDialog.hpp"
#include "progression/ui/LevelUpDialog.hpp"
#include "table/tutorial/PowerupFtueDialog.hpp"
#include "ui/ErrorCanvas.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
// The game's dialogs on demand.
class DebugConsolePopupsTab : public DialogPage {
 public:
  void ClearFacebookPromptDisplayed() { FacebookLoginPrompt::Reset(); }
  void SetupXPBonusOffer() { XPBonusTimedOfferDialog::SetupForTest(); }
  void ResetXPBonusOffer() { XPBonusTimedOfferDialog::Reset(); }

  Ref<Object> leagues;
  FIELDS(TabPanel, leagues, &DebugConsolePopupsTab::ClearFacebookPromptDisplayed,
         &DebugConsolePopupsTab::SetupXPBonusOffer, &DebugConsolePopupsTab::ResetXPBonusOffer)

 protected:
  void Created() override;
};
REGISTER(DebugConsolePopupsTab)

static void ShowLesson(PowerupType powerup) {
  PowerupFtueDialog::Show(
      powerup, [](PowerupFtueDialog& dialog) { dialog.Dismiss(); }, [](auto&) { LogInfo("Dismissed"); });
}
static void ShowGoldenHandLesson() {
  GoldenHandTutorialDialog::SetHasShownTutorial(false);
  GoldenHandTutorialDialog::Show({});
}
static void ReviewAChallenge() {
  ChallengeFeedbackDialog::forceDisplay = true;
  ChallengeFeedbackDialog::Show("challengeId", {});
}
static void ShowXPBonusOffer() {
  if (!XPBonusTimedOfferDialog::Show([](bool) { LogInfo("Done"); })) throw std::runtime_error("it isn't due");
}

// Outlives the page, so that no overlay stays.
static engine::Task<> DrawDailyGift() {
  const auto overlay = ActivityOverlay::Show();
  const auto signin = PlayFabManager::Signin();
  co_await engine::Until([signin] { return signin.IsComplete(); });
  if (!PlayFabManager::IsLoggedIn()) {
    if (overlay) overlay->Dismiss();
    ErrorCanvas::ShowOfflineConnection("Debug", "Unknown");
    co_return;
  }
  const auto answer = PlayFabManager::GetDailyGoalReward(base::NewGuid());
  co_await engine::Until([answer] { return answer.IsComplete(); });
  if (overlay) overlay->Dismiss();
  if (answer.error() || !answer.result()) {
    ErrorCanvas::Show(answer.error() ? answer.error()->ErrorMessage : "Unknown error");
    co_return;
  }
  const auto& item = answer.result()->grantedItemId;
  LogWarning("result.result.grantedItemId = {}", item);
  PlayFabManager::GetDefaultCatalogItem(item, [](const CatalogItem* gift) {
    const auto rewards = gift ? Reward::FromCatalogItem(*gift) : std::vector<Ptr<Reward>>();
    if (!rewards.empty()) CollectDailyGoalRewardDialog::Show({rewards.front()}, {});
  });
}

void DebugConsolePopupsTab::Created() {
  TabPanel::Created();
  Opens("ShowFTUEUndo", [] { ShowLesson(PowerupType::Undo); });
  Opens("ShowFTUEPointDoubler", [] { ShowLesson(PowerupType::PointDoubler); });
  Opens("ShowGoldenHandTutorial", ShowGoldenHandLesson);
  Opens("ShowLevelUpDialog", [] { LevelUpDialog::Show(LevelManager::level(), nullptr, [] {}); });
  Opens("ShowChallengeReview", ReviewAChallenge);
  Opens("ShowFacebookPrompt", [] { FacebookLoginPrompt::Show({}, true); });
  Opens("CollectDailyGoal", [] { CollectDailyGoalRewardDialog::Show({New<XPReward>(10)}, {}); });
  Opens("TestDailyGoalGiftDropTable", [] { DrawDailyGift().Forget(); });
  Opens("ShowXPBonusOffer", ShowXPBonusOffer);
  for (auto& key : leagues->Children())
    Opens(key->name.c_str(), [league = Parse<LeagueType>(key->name)] { DifficultyUnlockedDialog::Show(league, {}); });
}
}
