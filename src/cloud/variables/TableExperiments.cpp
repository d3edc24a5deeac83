#include "cloud/variables/TableExperiments.hpp"

#include "app/AppManager.hpp"
#include "app/assets/GameAssetConfig.hpp"
#include "cloud/variables/Experiments.hpp"
#include "engine/template.hpp"

namespace cribbage {
REGISTER(BackgroundPlacement)
REGISTER(ABTestGameBackground)
REGISTER(ABTestLogo)

void ABTestGameBackground::Created() {
  const auto& looks = *AppManager::GetAssetByName<GameAssetConfig>(AssetTypeConfig::GeneralGameAsset);
  const auto placements = Owner().GetAllInChildren<BackgroundPlacement>(true);
  Object *boardPlace = nullptr, *board = nullptr;
  const auto& chosen = looks.GetGameBackgroundObjects(UITestVariableHolder::GameBackgroundID());
  for (auto* placement : placements) {
    const bool isBoard = placement->place == BackgroundObjectPlace::GameBoard;
    if (isBoard) boardPlace = &placement->Owner();
    for (auto& part : chosen.gameBackgroundObjects) {
      if (part.objectNamePlace != placement->place) continue;
      auto& made = engine::Make(part.gameObject, placement->Owner());
      made.MoveTo(0);  // behind its siblings
      if (isBoard) board = &made;
    }
  }

  auto boardId = VariableManager::Text(Variable::GameBoardId);
  std::erase(boardId, ' ');
  if (boardId.empty() || !boardPlace) return;
  for (auto& part : looks.GetGameBackgroundObjects(boardId).gameBackgroundObjects) {
    if (part.objectNamePlace != BackgroundObjectPlace::GameBoard) continue;
    engine::Make(part.gameObject, *boardPlace).MoveTo(0);
    if (board) board->Destroy();
    return;
  }
}

void ABTestLogo::FirstFrame() {
  if (!VariableManager::Bool(Variable::UseAlternateLogoBackground)) return;
  if (background) background->art = alternateBackground, background->tint = engine::kWhite;
  if (logo) logo->art = alternateLogo;
}
}
