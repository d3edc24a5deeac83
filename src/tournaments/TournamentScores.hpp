#pragma once
#include "tournaments/TournamentRecords.hpp"

namespace cribbage {
class GameBoard;

// What won games have brought.
struct AddingTournamentScoreData {
  int totalSesionAddedScore = 0;  // since the start, or the last collected result
  int lastAddingScore = 0;        // of the last finished game, 0 when it was lost
  int savedScore = 0;             // what the back end hasn't answered yet
};
struct TournamentScoreModifier {
  // Whether a game has just ended with a win that counts. Each game is asked for once.
  static bool AddingScoreCalculation(AddingTournamentScoreData& scoreData, const GameBoard& gameBoard);
};

struct TournamentPlayerModifier {
  using Rewards = std::vector<std::string>;
  static void UpdatePleyerTournamentData(TournamentPlayerData& entry, const TournamentPlayerData& newEntry);
  static void ChangeScoreInTournament(TournamentPlayerData& entry, int addingScore, const Rewards& rewards);
  static int UpdateTournamentParticipantsPlaces(TournamentPlayerData& entry, const Rewards& rewards);  // the player's
  static void ResetTournament(TournamentPlayerData& entry);
};
struct TournamentPlayerInfoModifier {
  static bool UpdatePlayerInfo(TournamentPlayerData* entry);  // true when it changed
};
}
