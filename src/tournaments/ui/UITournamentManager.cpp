#include "tournaments/ui/UITournamentManager.hpp"

#include "app/NotificationManager.hpp"
#include "tournaments/TournamentManager.hpp"

// FIXME: no screens yet.
namespace cribbage {
using Manager = TournamentManager;
bool UITournamentManager::TurnamentEnabled() { return Manager::TournamentData() != nullptr; }
EnumTournamentState UITournamentManager::TournamentState() {
  const auto* data = Manager::TournamentData();
  return data ? data->State() : EnumTournamentState::isNew;
}
bool UITournamentManager::IsTurnamentStateInnactive() {
  return TournamentState() >= EnumTournamentState::locked && !Manager::IsJoinedToTournament();
}
bool UITournamentManager::TournamentLockAndNotJoined() {
  return TournamentState() == EnumTournamentState::locked && !Manager::IsJoinedToTournament();
}
bool UITournamentManager::ShowTournamentIntro() { return false; }
bool UITournamentManager::IsGiftPopupShown() { return false; }
void UITournamentManager::SetIsGiftPopupShown(bool) {}
bool UITournamentManager::IsHowToPlayShownState() { return false; }
void UITournamentManager::SetIsHowToPlayShownState(bool) {}
bool UITournamentManager::IsTutorialHintOneShown() { return false; }
bool UITournamentManager::IsTutorialHintTwoShown() { return false; }
void UITournamentManager::HintOneShown() {}
void UITournamentManager::HintTwoShown() {}
bool UITournamentManager::IsTutorialShown() { return Manager::FTUEWasShown(); }
void UITournamentManager::TutorialFinish() { Manager::PassFTUE(); }
void UITournamentManager::PlayerRecieveReward() { NotificationManager::PostNotification(PLAYER_RECIEVE_REWARD); }
void UITournamentManager::ShowHint(const Done& callback) {
  if (callback) callback();
}
void UITournamentManager::TutorialShow(const Done&) {}
void UITournamentManager::PopperButtonPress(const Done& callback) {
  if (callback) callback();
}
}
