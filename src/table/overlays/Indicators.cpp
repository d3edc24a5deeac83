#include "table/overlays/Indicators.hpp"

#include "app/AppManager.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
REGISTER(CurrentPlayerIndicator)
REGISTER(PlayerScoreIndicator)
REGISTER(PlayScoreIndicator)
REGISTER(RoundScoreIndicator)

PegInfo PegLook(bool isPlayer) {
  return AppManager::GetAssetByName<GameAssetConfig>(AssetTypeConfig::GeneralGameAsset)
      ->GetPegInfo(VariableManager::Text(ABTestPredefinedVariable::GamePegSpritesID), isPlayer);
}
void ShowPegs(const std::vector<Ref<Picture>>& pegs, bool isPlayer) {
  for (auto& peg : pegs) peg->art.name = PegLook(isPlayer).pegIcon;
}

void CurrentPlayerIndicator::SetIsCurrentPlayer(bool current) {
  if (std::exchange(isCurrentPlayer, current) != current) CurrentPlayerChanged();
}
void CurrentPlayerIndicator::CurrentPlayerChanged() {
  indicator->SetActive(!isCurrentPlayer);
  hilighedIndicator->SetActive(isCurrentPlayer);
}
void RoundScoreIndicator::SetScore(int value) {
  score = value;
  SetActive(true);
}
}
