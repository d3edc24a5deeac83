#include "tournaments/TournamentManager.hpp"

// FIXME: no tournaments yet.
namespace cribbage {
engine::Task<> TournamentManager::Initialize() { return engine::Finished(); }
EnumInitializationState TournamentManager::InitializationState() { return EnumInitializationState::locked; }
const ITournamentData* TournamentManager::TournamentData() { return nullptr; }
const ITournamentData* TournamentManager::ForceTournamentData() { return nullptr; }
const CrownsConfigData* TournamentManager::CrownsData() { return nullptr; }
bool TournamentManager::IsTurnamentRunned() { return false; }
bool TournamentManager::TournamentIsActivated() { return false; }
std::string TournamentManager::EntryReward() { return {}; }
std::string TournamentManager::DateInfo() { return "no data"; }
bool TournamentManager::IsPlayerHasData() { return false; }
bool TournamentManager::CanBeJoinedToTournament() { return false; }
bool TournamentManager::IsJoinedToTournament() { return false; }
bool TournamentManager::IsInFinishedTournament() { return false; }
bool TournamentManager::CheckOnReward() { return false; }
std::string TournamentManager::PlayerTournmanetReward() { return {}; }
int TournamentManager::PlayerTournamentPlace() { return 0; }
int TournamentManager::PlayerTempPosition() { return 0; }
int TournamentManager::PlayerScoreInTournmanet() { return 0; }
int TournamentManager::LastAddedScoreInTournmanet() { return 0; }
int TournamentManager::ParticipantsInPlayerTournament() { return 0; }
std::string TournamentManager::TournamentJoinedSeason() { return {}; }
void TournamentManager::GetTournamentParticipants(std::function<void(const Participants&)> callback) {
  if (callback) callback({});
}
void TournamentManager::GetTournamentReward() {}
int TournamentManager::CrownPoints() { return 0; }
bool TournamentManager::IsFirstCrownExperience() { return true; }
int TournamentManager::GetTotalEarnedCrownsInSeason() { return 0; }
int TournamentManager::GetTotalCrownsInSeason() { return 0; }
void TournamentManager::TournamentSeasonUpdate() {}
bool TournamentManager::FTUEWasShown() { return false; }
void TournamentManager::PassFTUE() {}
bool TournamentManager::ShowTournamentIntro() { return false; }
void TournamentManager::PassIntro() {}
void TournamentManager::JoinFromDebug(int) {}
void TournamentManager::ChangeScoreFromDebug(int) {}
void TournamentManager::ChangeNameFromDebug(const std::string&) {}
void TournamentManager::ChangeLeagueFromDebug(int) {}
void TournamentManager::ChangeCrownPointsFromDebug(int) {}
}
