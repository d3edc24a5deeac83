#include "table/overlays/Indicators.hpp"

#include "app/AppManager.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
REGISTER(CurrentPlayerIndicator)
REGISTER(PlayerScoreIndicator)
REGISTER(PlayScoreIndicator)
REGISTER(RoundScoreIndicator)
REGISTER(PlayerScoresController)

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

void PlayerScoreIndicator::FirstFrame() {
  SetBonusActive(false);
  const PegInfo look = PegLook(isPlayer);
  const engine::Surface* named = nullptr;
  if (!engine::Read(look.pegCricleIcon, named).empty()) return;
  plate = *named;
  if (!look.useOutlineOverCircle) plate.width = 0;
  scoreCricle->surface = &plate;
  style = scoreLabel->Style();
  engine::FindColor(look.playerPointTextColor, style.color);
  if (engine::FindColor(look.playerPointTextColorOutline, style.outlineColor) && style.outlineColor.a == 0)
    style.outline = 0;
  scoreLabel->style = &style;
}

void RoundScoreIndicator::SetScore(int value) {
  score = value;
  SetActive(true);
}
void PlayerScoresController::DoubleScore(int index) {
  if (index < 0 || size_t(index) >= Scores.size())
    return LogError("PlayerScoresController: Attempted to set score {} which is out of range, there are only {} scores",
                    index, Scores.size());
  auto& score = *Scores[size_t(index)];
  score.SetScore(2 * score.Score());
}
}
