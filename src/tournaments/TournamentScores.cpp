#include "tournaments/TournamentScores.hpp"

#include "app/PlayerRecord.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabManager.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/profile/PlayerProfileManager.hpp"
#include "progression/social/FacebookManager.hpp"
#include "tournaments/TournamentManager.hpp"

namespace cribbage {
// A killed game plays its last move again: its points tell that it was counted.
static PlayerRecord<std::string> countedGame{"ts:countedGame"};
static std::string PointsOf(const GameBoard& board) {
  return ToText(std::vector{board.currentScores, board.totalHandScores, board.totalCribScores, board.totalPlayScores});
}

bool TournamentScoreModifier::AddingScoreCalculation(AddingTournamentScoreData& scoreData, const GameBoard& gameBoard) {
  constexpr int kMostPegs = 121;
  if (!gameBoard.IsGameOver() || dynamic_cast<const FirstGameBoard*>(&gameBoard)) return false;
  const auto points = PointsOf(gameBoard);
  if (*countedGame == points) return false;
  countedGame.Set(points);
  const auto me = size_t(gameBoard.MyPlayerId());
  const int lead = gameBoard.currentScores.at(me) - gameBoard.currentScores.at(1 - me);
  scoreData.lastAddingScore = gameBoard.iWon() ? std::clamp(lead, 0, kMostPegs) : 0;
  scoreData.totalSesionAddedScore += scoreData.lastAddingScore;
  return scoreData.lastAddingScore > 0;
}

using Modifier = TournamentPlayerModifier;
static auto OwnRow(TournamentPlayerData& entry) {
  return std::ranges::find(entry.participants, PlayFabManager::PlayFabId(), &TournamentParticipantData::id);
}
void Modifier::UpdatePleyerTournamentData(TournamentPlayerData& entry, const TournamentPlayerData& newEntry) {
  entry.id = newEntry.id, entry.groupId = newEntry.groupId, entry.score = newEntry.score, entry.info = newEntry.info;
  entry.segment = newEntry.segment, entry.reward = newEntry.reward, entry.place = newEntry.place;
  entry.ab = newEntry.ab;
}
int Modifier::UpdateTournamentParticipantsPlaces(TournamentPlayerData& entry, const Rewards& rewards) {
  auto& rows = entry.participants;
  std::ranges::sort(rows, [](auto& one, auto& other) {
    return one.score != other.score ? one.score > other.score : one.id < other.id;
  });
  for (size_t i = 0; i < rows.size(); ++i) rows[i].canBeReward = i < rewards.size() ? rewards[i] : "";
  const auto own = OwnRow(entry);
  return own == rows.end() ? 0 : int(own - rows.begin()) + 1;
}
void Modifier::ChangeScoreInTournament(TournamentPlayerData& entry, int addingScore, const Rewards& rewards) {
  entry.score += addingScore;
  const auto own = OwnRow(entry);
  if (own != entry.participants.end()) {
    own->score = entry.score;
    return entry.SetTempPlace(UpdateTournamentParticipantsPlaces(entry, rewards));
  }
  TournamentLogCommand::Instance().ErrorInLogic("Player is not in tournament");
  entry.SetTempPlace(0);
}
void Modifier::ResetTournament(TournamentPlayerData& entry) {
  entry.score = entry.place = 0;
  entry.SetTempPlace(0);
  entry.reward.clear();
}

bool TournamentPlayerInfoModifier::UpdatePlayerInfo(TournamentPlayerData* entry) {
  if (!entry) return false;
  auto& info = entry->info;
  const auto before = ToText(info);
  const auto profile = PlayerProfileManager::CurrentPlayerProfile();
  info.league = int(LeagueManager::CurrentLeague());
  info.avatar = FacebookManager::IsSignedIn() ? FacebookManager::CurrentUser().id : "";
  info.name = profile.Name();
  info.SetPortrait(profile.Portrait());
  info.crownPoints = TournamentManager::CrownPoints();
  return ToText(info) != before;
}
}
