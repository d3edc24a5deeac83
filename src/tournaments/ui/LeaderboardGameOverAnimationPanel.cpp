#include "tournaments/ui/LeaderboardGameOverAnimationPanel.hpp"

#include "app/AppManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/tween.hpp"
#include "tournaments/TournamentManager.hpp"
#include "tournaments/ui/LeaderboardTextHandler.hpp"

namespace cribbage {
REGISTER(LeaderboardGameOverAnimationPanel)

void LeaderboardGameOverAnimationPanel::ShowLeaderboardAnimation(const GameBoard& board, Object& parent) {
  const auto* view = AppManager::GetAssetByName<ObjectTemplate>(AssetTypeConfig::Tournaments,
                                                                TournamentPrefabContainer::GetGameOverAnimation());
  engine::Make<LeaderboardGameOverAnimationPanel>(view->view, parent).InitData(board);
  TournamentLogCommand::Instance().AddLog("Tournament Add Score Animation Started");
}
void LeaderboardGameOverAnimationPanel::InitData(const GameBoard& board) {
  const auto me = size_t(board.MyPlayerId());
  addscore = TournamentManager::LastAddedScoreInTournmanet();
  currentScore = TournamentManager::PlayerScoreInTournmanet() - addscore;
  playerScore->text = std::to_string(board.currentScores.at(me));
  opponentScore->text = std::to_string(board.currentScores.at(1 - me));
  currentLeaderboardCount->text = std::to_string(currentScore);
  leaderboardGameResultScore->text = std::to_string(addscore);
}
void LeaderboardGameOverAnimationPanel::StartAnimationScoreAdd() {
  engine::Animate(*this, .5, [this](float t) {
    const int moved = int(t * float(addscore));
    currentLeaderboardCount->text = std::to_string(currentScore + moved);
    leaderboardGameResultScore->text = std::to_string(addscore - moved);
  });
}
}
