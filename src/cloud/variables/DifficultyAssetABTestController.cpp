#include "cloud/variables/DifficultyAssetABTestController.hpp"

#include "app/AppManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/assets/GameAssetData.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
REGISTER_ASSET(AssetTypeConfig::Difficulty, DifficultyAssets)

void DifficultyABTestAssetsData::Fields(Archive& a) {
  a("AssetVariant", AssetVariant), a("DifficultyAssetDataList", DifficultyAssetDataList);
  a("ChallengeDifficultyAssetDataList", ChallengeDifficultyAssetDataList);
}
const DifficultyAssetDataModel* DifficultyABTestAssetsData::Find(LeagueType league) const {
  for (auto& look : DifficultyAssetDataList)
    if (look.League == league) return &look;
  return nullptr;
}

const DifficultyABTestAssetsData* DifficultyAssets::Variant(std::string_view name) const {
  const auto& all = difficultyABTestAssetDataList;
  const auto found = std::find_if(all.rbegin(), all.rend(), [&](auto& one) { return one.AssetVariant == name; });
  return found == all.rend() ? nullptr : &*found;
}
const DifficultyABTestAssetsData& DifficultyAssets::GetActiveDifficultyAssets(std::string_view name) const {
  static const DifficultyABTestAssetsData none;
  if (const auto* chosen = Variant(name)) return *chosen;
  const auto* usual = Variant(DifficultyAssetABTestController::DefaultAssetName);
  return usual ? *usual : none;
}
const DifficultyAssets& DifficultyAssets::Shared() {
  return *AppManager::GetAssetByName<DifficultyAssets>(AssetTypeConfig::Difficulty);
}
const DifficultyABTestAssetsData& DifficultyAssets::Active() {
  const auto* controller = DifficultyAssetABTestController::SharedInstance();
  return Shared().GetActiveDifficultyAssets(controller ? controller->DifficultyAssetID
                                                       : DifficultyAssetABTestController::DefaultAssetName);
}

static DifficultyAssetABTestController* sharedDifficultyController;
DifficultyAssetABTestController* DifficultyAssetABTestController::SharedInstance() {
  return sharedDifficultyController;
}
engine::Task<> DifficultyAssetABTestController::Initialize() {
  if (!sharedDifficultyController) sharedDifficultyController = this;
  if (PlayFabManager::IsClientLoggedIn())
    Choose();
  else
    NotificationManager::AddObserver(this, Notifications::PlayfabLogin, &DifficultyAssetABTestController::Choose);
  return engine::Finished();
}
void DifficultyAssetABTestController::Choose() {
  const auto wanted = VariableManager::Text(ABTestPredefinedVariable::DifficultyAssetID);
  DifficultyAssetID = DifficultyAssets::Shared().IsAssetExistInTest(wanted) ? wanted : DefaultAssetName;
}
}
