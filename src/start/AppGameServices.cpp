#include "start/AppGameServices.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/AppManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/StorageManager.hpp"
#include "app/localization/LocalizationManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "cloud/variables/Experiments.hpp"
#include "core/rules/GameBoard.hpp"
#include "debug/BoardOverrides.hpp"
#include "offers/SinglePlayerEventsManager.hpp"
#include "offers/piggybank/PiggyBankManager.hpp"
#include "opponents/ZentoSkillHelper.hpp"
#include "progression/LevelManager.hpp"
#include "progression/PayoutManager.hpp"
#include "progression/PerkManager.hpp"
#include "progression/StatisticsManager.hpp"
#include "progression/UnlockManager.hpp"
#include "store/club/ClubSubscriptionManager.hpp"
#include "table/breakdown/EORScoringController.hpp"
#include "table/game/GameEnd.hpp"
#include "table/tutorial/FtueDeviatedMovesReporter.hpp"
#include "table/tutorial/GuidedTutorialController.hpp"
#include "table/tutorial/TutorialController.hpp"

namespace cribbage {
void AppGameServices::Install() {
  static auto& services = *new AppGameServices;
  SetServices(&services);
}

bool AppGameServices::CardSorting() { return VariableManager::Bool(Variable::CardSorting); }
int AppGameServices::TutorialGame29HandRound() { return FTUEABTest::TutorialGame29HandRound(); }
int AppGameServices::TutorialGameStartScoreCount(int otherwise) {
  return VariableManager::GetVariable(Variable::TutorialGameStartScoreCount, otherwise);
}
bool AppGameServices::TutorialGoldenHandDealEnabled() { return FTUEABTest::FTUEIsGoldenHandDealEnabled(); }
bool AppGameServices::IsGuidedTutorial() { return TutorialController::IsGuidedTutorial(); }
bool AppGameServices::IsTutorialFinished() { return TutorialController::IsFinish(); }
int& AppGameServices::TutorialOpponentStep() { return GuidedTutorialController::TutorialOpponentStep(); }
bool AppGameServices::LocalFlag(std::string_view name) { return StorageManager::LocalFlag(name); }
void AppGameServices::SetLocalFlag(std::string_view name, bool value) { StorageManager::SetLocalFlag(name, value); }

Json AppGameServices::LocalValue(std::string_view name) {
  const Json* value = StorageManager::LocalValue(name);
  return value ? *value : Json();
}
void AppGameServices::SetLocalValue(std::string_view name, Json value) { StorageManager::SetLocalValue(name, value); }

GamePayout AppGameServices::Payout(int difficulty) {
  const auto payout = PayoutManager::Payout(difficulty);
  return {payout.loss, payout.win, payout.forfeit, payout.skunkBonus, payout.doubleSkunkBonus};
}
int64_t AppGameServices::Level() { return LevelManager::level(); }
int64_t AppGameServices::AwardedXP() { return LevelManager::awardedXP(); }
double AppGameServices::ExpMultiplier() { return SinglePlayerEventsManager::ExpMultiplier(); }
int AppGameServices::ActiveExperiencePerks() { return int(PerkManager::GetActivePerks(PerkType::XP).size()); }
int64_t AppGameServices::ClubExperienceBonus(int64_t experience) {
  ExpBoostModifyData boost(experience);
  ClubSubscriptionManager::CheckBenefitModifier(boost);
  return boost.bonus;
}
std::vector<int> AppGameServices::ItemsUnlockedAtLevel(int64_t level) {
  std::vector<int> types;
  for (UnlockType type : UnlockManager::ItemsUnlockedAtLevel(int(level))) types.push_back(int(type));
  return types;
}

std::string AppGameServices::Text(std::string_view key) { return LocalizationManager::GetLocalizedString(key); }

void AppGameServices::OverrideScores(GameBoard& board) {
  if (AppController::IsDebug()) BoardOverrides::ApplyOverridesToBoard(board);
}

static GameBoard* SenderOf(const GameBoard& board) { return const_cast<GameBoard*>(&board); }
void AppGameServices::PlayerScored(const GameBoard& board, int score) {
  NotificationManager::PostNotification(SenderOf(board), Notifications::PLAYER_MOVE_SCORE_NOTIFICATION, score);
}
void AppGameServices::Post(const GameBoard& board, std::string_view name, Saved& data) {
  NotificationManager::PostNotification(SenderOf(board), NotificationName(name), &data);
}

void AppGameServices::RecordRound(const RoundRecord& r) {
  StatisticsManager::RecordRound(r.gameMode, r.difficulty, r.playPoints, r.cribPoints, r.handPoints, r.hadCrib);
}
void AppGameServices::BestHandCounted(const CountMove& move) { EORScoringController::AddCountMove(move, true); }
void AppGameServices::UpdatePlayerSkill(const GameBoard& board) { ZentoSkillHelper::UpdatePlayerSkill(board); }
void AppGameServices::RecordGameStatistics(const GameBoard& board) {
  StatisticsManager::RecordGameStatistics(board);
  AnalyticsManager::Log_Game_GameOver(board);
}
void AppGameServices::LogScoreActions(const ScoreActionStats& actions, const GameBoard& board) {
  AnalyticsManager::Log_ScoreActions(actions, board);
}
bool AppGameServices::AddExperience(int64_t points) {
  bool leveledUp = false;
  LevelManager::AddExperience(points, [&](bool up, int64_t) { leveledUp = up; });
  return leveledUp;
}
void AppGameServices::SetLastGameState(bool won) { StatisticsManager::SetLastGameState(won); }
void AppGameServices::FillPiggyBank(const GameBoard& board) {
  PiggyBankManager::ModifierPiggyBankReward(*SenderOf(board));
}
void AppGameServices::TrackDeviatedMoves(const GameBoard& board) { FtueDeviatedMovesReporter::StartTracking(board); }
void AppGameServices::LogCompletedFirstDiscard() { AnalyticsManager::Log_Tutorial_CompletedFirstDiscard(); }
void AppGameServices::LogCompletedFirstRound() { AnalyticsManager::Log_Tutorial_CompletedFirstRound(); }
void AppGameServices::LogCompletedFirstGame(const GameBoard& board) {
  AnalyticsManager::Log_Tutorial_CompletedFirstGame(board);
}

void AppGameServices::SaveGame(GameBoard& board) {
  PlayFabDataStore::Save();  // what it has brought is on the disk with it, or neither
  if (!board.IsNetworkGame()) return AppManager::SaveGame(&board);
  StorageManager::SaveGameWithPrefix(board.Statistics() ? nullptr : &board, GameEnd::kOnline);
}

bool AppGameServices::HearsGamePlay() { return Log::Hears(LogKind::Info) || AppController::IsDebug(); }
void AppGameServices::WriteGamePlay(const std::string& text) { GamePlayLogCommand::Instance().AddLog(text); }
}
