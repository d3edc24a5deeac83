#pragma once
#include "app/Singletons.hpp"
#include "core/ai/AIConfigByMatchStreak.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/template.hpp"

namespace cribbage {
// Chooses who plays against the player.
class AILevelSelector : public SingletonComponent<AILevelSelector> {
 public:
  FIELDS(engine::Component, files)
  static AILevelSelector& SharedInstance() { return Instance(); }
  Ptr<ICribPlayer> GetPlayer(GameBoard& board);
  Ptr<ICribPlayer> GetPlayerWithMaxAILevel(GameMode gameMode);
  const std::vector<std::string>& DDAIFiles() const { return files; }

  // The move of the board's computer player. A faulty profile must not stop a game: then the rule-based player
  // of the same number moves.
  static Ptr<Move> GetBestMove(GameBoard& board);

 protected:
  void AfterCreate() override;

 private:
  void Prepare();
  Ptr<ICribPlayer> TryGetRandomAIPlayer(GameBoard& board) const;
  Ptr<ICribPlayer> GetDefaultLegacyPlayer(GameMode gameMode, int difficulty);
  Ptr<ICribPlayer> AIPlayerByAITypeData(AITypeData opponent, GameMode gameMode, bool useMatchStreak);
  AITypeData ModifiedByStreak(AITypeData opponent);

  std::vector<std::string> files;  // profiles shipped with the game
  AIConfigByLeagueArray aIConfigByLeagueArray;
  AIConfigByMatchStreak aIConfigByMatchStreak;
};
}
