#include "table/overlays/Indicators.hpp"

#include "app/AppManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "engine/tween.hpp"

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
// Softly: between two moves of one player the light goes to the other for a moment.
void CurrentPlayerIndicator::CurrentPlayerChanged() {
  engine::Fade(*indicator, isCurrentPlayer ? 0 : 1, .3).Eased(engine::Ease::InOut);
  engine::Fade(*hilighedIndicator, isCurrentPlayer ? 1 : 0, .3).Eased(engine::Ease::InOut);
}

// Pictures are remembered by the address of their look, so these never move.
struct ScorePlate {
  engine::Surface surface;
  engine::TextStyle text;
};
static const ScorePlate& PlateFor(const PegInfo& look, const engine::TextStyle& usual) {
  static std::map<std::string, ScorePlate> plates;
  ScorePlate& plate = plates[look.pegABTestId + look.pegCricleIcon];
  auto& [surface, text] = plate;
  const engine::Surface* named = nullptr;
  if (engine::Read(look.pegCricleIcon, named).empty()) surface = *named;
  if (!look.useOutlineOverCircle) surface.width = 0;
  text = usual;
  engine::FindColor(look.playerPointTextColor, text.color);
  engine::FindColor(look.playerPointTextColorOutline, text.outlineColor);
  return plate;
}
void PlayerScoreIndicator::FirstFrame() {
  SetBonusActive(false);
  const ScorePlate& plate = PlateFor(PegLook(isPlayer), scoreLabel->Style());
  scoreCricle->surface = &plate.surface;
  scoreLabel->style = &plate.text;
}

void RoundScoreIndicator::SetActive(bool active) {
  scoreLabel->text = active ? std::to_string(score) : "X";
  scoreLabel->Owner().alpha = active ? 1 : .35f;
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
