#include "progression/ui/DifficultyUnlockedDialog.hpp"

#include "app/NotificationManager.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/utils/Extensions.hpp"
#include "cloud/variables/DifficultyAssetABTestController.hpp"
#include "progression/LeagueManager.hpp"

namespace cribbage {
REGISTER(DifficultyUnlockedDialog)
SCREEN(league, "a league just reached: league:Gold") {
  DifficultyUnlockedDialog::Show(word.empty() ? LeagueType::Diamond : Parse<LeagueType>(word), {});
}

bool DifficultyUnlockedDialog::Show(LeagueType leagueType, std::function<void(bool)> handler) {
  auto& dialog =
      *LoadView<DifficultyUnlockedDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::Unlock_NewDifficulty);
  dialog.leagueType = leagueType;
  if (handler) dialog.completionHandler = [handler = std::move(handler)] { handler(true); };
  return true;
}
void DifficultyUnlockedDialog::FirstFrame() {
  MomentDialog::FirstFrame();
  if (spark) spark->SetActive(true);
  const auto* league = LeagueManager::GetDifficultyAsset(leagueType);
  if (!league) return;
  difficultyIconPlaceholder->art.name = league->Icon;
  word->text = league->Name + " league";
}
void DifficultyUnlockedDialog::Dismiss() {
  const Ref self(*this);
  EventExtensions::SafeInvoke(std::exchange(completionHandler, {}));
  if (!self) return;
  NotificationManager::PostNotification(this, DifficultyUnlockedDialogDismiss, leagueType);
  MomentDialog::Dismiss();
}
}
