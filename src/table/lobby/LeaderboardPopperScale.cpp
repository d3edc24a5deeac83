#include "cloud/variables/VariableManager.hpp"
#include "table/cards/GameSceneCheme.hpp"
#include "tournaments/ui/LeaderBoardPopper.hpp"

namespace cribbage {
LeaderboardPopperScale LeaderboardPopperScale::Current() {
  const auto* data = GameSceneCheme::Get().GetPoppersScaleData(
      VariableManager::Text(ABTestPredefinedVariable::PopperStyleId), PopperType::Leaderboard);
  if (!data) return {};
  const auto& [left, right, top, bottom] = data->offset;
  return {data->scaleSize, data->layoutSpacing, {left, top, right, bottom}};
}
}
