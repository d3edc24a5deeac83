/*
 * Picks the computer player for a board and asks it for moves. GetPlayer tries three sources in
 * order: the rule-based player for a first game, now and then a random one, and otherwise the
 * league table. The table's answer may then be changed by the player's streaks and days away
 * before it becomes a player object. The two configurations are filled from cloud variables at
 * login, and the streak data is also kept in the preferences between starts.
 */
#include "opponents/AILevelSelector.hpp"

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/random.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "core/ai/ComputerPlayer.hpp"
#include "core/ai/CribPlayerDataDriven.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "engine/preferences.hpp"
#include "goals/LocalSinglePlayerEventManager.hpp"
#include "opponents/AIProfileStore.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
REGISTER(AILevelSelector)
using Variable = ABTestPredefinedVariable;

static constexpr const char* CurrentLevelKey = "CurrentAITypeData";

// Builds the rule-based player of a level. Muggins has a class of its own; the other modes share
// one.
static Ptr<ICribPlayer> LegacyPlayer(int level, GameMode gameMode) {
  if (gameMode == GameMode::Muggins) return New<ComputerPlayerMuggins>(level);
  return New<ComputerPlayer>(level);
}
static bool TutorialSkipped() { return PlayFabManager::GetFlag("tutorialSkipped"); }

void AILevelSelector::AfterCreate() {
  // Restores what ModifiedByStreak saved in an earlier session. With nothing saved, the text
  // "null" is parsed instead.
  FromText(engine::Preferences::Text(CurrentLevelKey, "null"), aIConfigByMatchStreak.previousAITypeData);
  NotificationManager::AddObserver(this, Notifications::PlayfabLogin, &AILevelSelector::Prepare);
}
void AILevelSelector::Prepare() {
  aIConfigByLeagueArray.Prepare(VariableManager::GetVariable(Variable::AiDifficultyTable, ""),
                                VariableManager::GetVariable(Variable::AIDifficultyByLeagueConfig, ""),
                                VariableManager::GetVariable(Variable::AiDifficultyTableCompleteTutorial, ""));
  aIConfigByMatchStreak.Prepare(VariableManager::GetVariable(Variable::AIDifficultyMatchStreakModifier, ""));
}

Ptr<ICribPlayer> AILevelSelector::GetPlayer(GameBoard& board) {
  const GameMode mode = board.configuration.gameMode;
  const int difficulty = board.configuration.difficulty;
  // This test comes before the random draw, so a first game can't get a random opponent, whatever
  // the frequency is.
  if (dynamic_cast<FirstGameBoard*>(&board)) {
    LogDebug("[TryGetFirstBoardPlayer] this is FirstGameBoard need to use only legacy AI");
    return GetDefaultLegacyPlayer(mode, difficulty);
  }
  if (auto random = TryGetRandomAIPlayer(board)) return random;
  const auto opponent = aIConfigByLeagueArray.GetAIPlayerDataByLeague(difficulty, TutorialSkipped());
  LogDebug("[TryGetLeagueBasedAIPlayer] _aIConfigByLeague not null, so create: {} ai", Name(opponent.Type));
  return AIPlayerByAITypeData(opponent, mode, true);
}

Ptr<ICribPlayer> AILevelSelector::TryGetRandomAIPlayer(GameBoard& board) const {
  const int frequency = VariableManager::GetVariable(Variable::randomAIGameFrequency, 0);
  // The first test switches the feature off and also keeps the modulo from dividing by zero. With
  // a frequency of 10, games at a total count of 0, 10 and 20 get a random opponent.
  if (frequency < 1 || StatisticsManager::TotalGameCount() % frequency != 0) return {};
  LogDebug("[TryGetRandomAIPlayer] time for random AI!");
  board.properties.isRandomAiGame = true;
  const auto profiles = AIProfileStore::Loaded().GetAllSorted();
  const int count = static_cast<int>(profiles.size());
  // One draw covers both kinds of player: numbers below count are profiles, the rest are
  // rule-based levels starting at 1. With 5 profiles, 4 picks the last profile, 5 gives level 1
  // and 6 gives level 2.
  const int drawn = Rng().Range(0, count + ComputerPlayer::MaxDifficulty);
  if (drawn >= count) return LegacyPlayer(drawn - count + 1, board.configuration.gameMode);
  const auto& [name, profile] = profiles[static_cast<size_t>(drawn)];
  return New<CribPlayerDataDriven>(profile, name);
}

Ptr<ICribPlayer> AILevelSelector::GetPlayerWithMaxAILevel(GameMode gameMode) {
  // Asks the league table for the highest difficulty. The streak rules still apply to the answer
  // when they are enabled.
  const auto opponent =
      aIConfigByLeagueArray.GetAIPlayerDataByLeague(AIDifficultyTableData::MaxAiDifficulty, TutorialSkipped());
  LogDebug("[GetPlayer] _aIConfigByLeague not null, so create: {} ai", Name(opponent.Type));
  return AIPlayerByAITypeData(opponent, gameMode, true);
}

Ptr<ICribPlayer> AILevelSelector::GetDefaultLegacyPlayer(GameMode gameMode, int difficulty) {
  const auto opponent = aIConfigByMatchStreak.IsEnable()
                            ? ModifiedByStreak({AIType::Legacy, difficulty})
                            : aIConfigByLeagueArray.GetAIPlayerDataByLeagueDefault(difficulty, TutorialSkipped());
  // False because the streak has already been applied above when it is enabled; true would apply
  // it, and save its state, twice for one player.
  return AIPlayerByAITypeData(opponent, gameMode, false);
}

AITypeData AILevelSelector::ModifiedByStreak(AITypeData opponent) {
  const auto day = [](engine::Utc time) {
    // Days are counted by the local calendar, not in spans of 24 hours. Last activity at 23:50 and
    // a game at 00:10 are one day apart.
    return std::chrono::floor<std::chrono::days>(engine::TheClock().ToLocal(time));
  };
  const auto away = day(engine::TheClock().UtcNow()) - day(LocalSinglePlayerEventManager::LastActivityDateTime());
  const PlayerForm form{.daysInactive = static_cast<int>(away.count()),
                        .winStreak = StatisticsManager::CurrentWinStreak(),
                        .loseStreak = StatisticsManager::CurrentLoseStreak(),
                        .isNewGame = AppController::IsItCurrentGameIsNew()};
  opponent = aIConfigByMatchStreak.GetAIPlayerDataByLevel(opponent.Difficulty, opponent.Type, form);
  // Saved after the lookup, so that the preferences hold the state as the lookup left it. Calling
  // this method therefore writes data and isn't a mere query.
  engine::Preferences::Set(CurrentLevelKey, ToText(aIConfigByMatchStreak.previousAITypeData));
  return opponent;
}

Ptr<ICribPlayer> AILevelSelector::AIPlayerByAITypeData(AITypeData opponent, GameMode gameMode, bool useMatchStreak) {
  if (useMatchStreak && aIConfigByMatchStreak.IsEnable()) opponent = ModifiedByStreak(opponent);
  // For a data-driven opponent the difficulty is the number of a profile. If the store has none
  // for it, the rule-based player with the same number is made instead.
  if (opponent.Type == AIType::DataDriven)
    if (const auto [name, profile] = AIProfileStore::Loaded().GetData(opponent.Difficulty); profile)
      return New<CribPlayerDataDriven>(profile, name);
  return LegacyPlayer(opponent.Difficulty, gameMode);
}

Ptr<Move> AILevelSelector::GetBestMove(GameBoard& board) {
  // The player is chosen at the first move and stays on the board, so later moves don't draw a new
  // opponent or apply the streak again.
  if (!board.computerPlayer) board.computerPlayer = SharedInstance().GetPlayer(board);
  Ptr<Move> move;
  const bool wentWell = Guarded("the computer player's move", [&] { move = board.computerPlayer->GetBestMove(board); });
  auto* player = dynamic_cast<CribPlayerDataDriven*>(board.computerPlayer.get());
  // A profile that returns no move counts as failed, just like one that throws. A rule-based
  // player has no substitute, so its result is returned even when null. The substitute makes this
  // one move; the board keeps its data-driven player, which is asked again next time.
  if ((wentWell && move) || !player) return move;
  return LegacyPlayer(player->LegacyDifficulty(), board.configuration.gameMode)->GetBestMove(board);
}
}
