/*
 * Turns the course of a game into analytics events: its creation, the end of a round, the end of
 * the game, and the use of dialogs and power-ups. Events with a fixed list of parameters go
 * through Send, which builds and sends them under the guard. Where parameters are gathered step by
 * step or several events belong together, a lambda in SafeInvoke reads the board and calls
 * LogEvent itself. An exception there ends the whole lambda, so events that come later in it are
 * not sent.
 */
#include "analytics/events/GameEvents.hpp"

#include "analytics/DynamicStatisticsTrackingManager.hpp"
#include "core/rules/GameBoard.hpp"
#include "opponents/ZentoSkillHelper.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
void GameEvents::Log_CreatedGame(const GameBoard& board) {
  const auto& configuration = board.configuration;
  using Trackers = DynamicStatisticsTrackingManager;
  Trackers::ActivateTracker(Trackers::GameTrackerName(configuration.gameMode));  // its end tells what was used in it
  Send("CreatedGame", {}, "GameType", configuration.gameMode, "Difficulty", configuration.DifficultyString(),
       "CountType", configuration.countCards ? "Manual" : "Auto", "GameId", board.Identifier(), "IsFTUE",
       IsRunningFTUE());
}
void GameEvents::Log_Game_NewConfig(const GameConfiguration&) {}

void GameEvents::Log_Game_RoundOver(const GameBoard& board) {
  SafeInvoke([&] {
    Json parameters = Json::object();
    // The crib is reported whoever it belongs to, the hand only for the player on this device. A
    // key is missing if the board has no such move, and a later move of the same kind replaces an
    // earlier one.
    for (auto& move : board.countMoves) {
      if (move->isCrib)
        parameters["Crib"] = move->TotalPoints();
      else if (move->player == board.MyPlayerId())
        parameters["Hand"] = move->TotalPoints();
    }
    // Points from play are added up over the player's own moves: moves worth 2, 0 and 1 give 3.
    // Unlike the hand, this is sent as 0 when there are none.
    int played = 0;
    for (auto& move : board.playMoves)
      if (move->player == board.MyPlayerId()) played += move->points;
    parameters["Play"] = played;
    parameters["emojiCount"] = board.properties.emojisShown;
    LogEvent("Game_RoundOver", 1, parameters);
  });
}

// The first games are counted one by one.
void GameEvents::SendMilestones(const GameBoard& board) {
  // The count becomes part of the event name, and game six is the last to be reported. A third
  // game won by a skunk sends both gameplay_game3_win and gameplay_game3_winSkunk; a loss sends
  // one event, skunk or not.
  const int games = StatisticsManager::TotalGameCount();
  if (games > 6) return;
  const auto prefix = fmt::format("gameplay_game{}_", games);
  LogEvent(prefix + (board.iWon() ? "win" : "lose"));
  if (board.iWon() && (board.IsSkunk() || board.IsDoubleSkunk())) LogEvent(prefix + "winSkunk");
}
void GameEvents::Log_Game_GameOver(const GameBoard& board) {
  SafeInvoke([&] {
    // Shares the guard with the main event: if the milestones throw, Game_GameOver is not sent
    // either.
    SendMilestones(board);
    const std::string won = board.iWon() ? "Won" : "Lost", mode(Name(board.configuration.gameMode)),
                      difficulty = board.configuration.DifficultyString();
    // The double skunk is tested first, so a board for which both tests hold counts as the double.
    const auto* skunk = board.IsDoubleSkunk() ? "DoubleSkunk" : board.IsSkunk() ? "Skunk" : "Normal";
    const auto& opponent = board.computerPlayer;
    const auto opponentSkill = ZentoSkillHelper::GetAIRating(&board);
    const auto skill = ZentoSkillHelper::GetPlayerRating();
    // Both are read as seen from seat 0. If they come as 80 and 121 and this player sits
    // elsewhere, the swap below makes 121 the player's own points and 80 the opponent's.
    int own = board.GetRawGamePointsPlayer(), others = board.GetRawGamePointsOpponent();
    // Online a guest has the other seat, and one device deals for both.
    if (board.MyPlayerId() != 0) std::swap(own, others);
    // The number of rounds has a different source online, where the board's current round is used
    // instead of its count of deals.
    const auto rounds = board.IsNetworkGame() ? board.currentRound : board.DealCount();
    // Results are also joined into single texts, such as "Won_DoubleSkunk", beside their separate
    // parts. The variance is the square of the deviation, so 2 is sent as 4. An opponent without a
    // rating gives null, and aiName is "none" online or when there is no computer player.
    Json parameters = ParametersOf(
        "GameId", board.Identifier(), "GameType_Result", mode + " " + won, "AI_Result", difficulty + " " + won,
        "GameMode", mode, "Difficulty", difficulty, "PlayerWon", board.iWon(), "IsFTUE", IsRunningFTUE(),
        "Skunk_Result", won + "_" + skunk, "matchRoundsCount", rounds, "rawGamePointsPlayer", own,
        "rawGamePointsOpponent", others, "aiName", opponent && !board.IsNetworkGame() ? opponent->playerType() : "none",
        "playerZentoSkill", skill.mean, "playerZentoSkillVar", skill.standardDeviation * skill.standardDeviation,
        "aiZentoSkill", opponentSkill ? Json(opponentSkill->mean) : Json(), "randomMatch",
        board.properties.isRandomAiGame);
    // For a game that took more than one session the key is left out, not sent as zero.
    if (board.SessionCount == 1) parameters["GameDuration"] = int(board.ElapsedTime);  // played without a break
    LogEvent("Game_GameOver", 1, parameters);
  });
}
void GameEvents::Log_Game_Abandoned(std::string_view cause) { Send("Game_Abandoned", 1, "Cause", cause); }

void GameEvents::Log_ScoreActions(const ScoreActionStats& actions, const GameBoard& board) {
  if (board.configuration.gameMode != GameMode::Classic) return;
  // Each action makes three events, one for each phase, with the count as the event's value.
  // Counts of zero are sent too, so four actions always make twelve events.
  for (auto& [action, stat] : actions)
    for (auto& [phase, count] : {std::pair{"play", stat.playCount}, {"hand", stat.handCount}, {"crib", stat.cribCount}})
      Send("Game_Scoring", float(count), "scoreAction", action, "phase", phase);
}
void GameEvents::GP_MarginOfVictory(int margin) {
  SendAndShow(EnumAnalyticType::gamePlay, "Gameplay_MarginOfVictory", {}, "WinMargin", margin);
}

void GameEvents::Game_RoundOver_ScoreBreakdownTapped() { Send("Game_RoundOver_ScoreBreakdownTapped", {}); }
void GameEvents::OptInPopupPlayerAction(std::string_view result) {
  Send("ScoringOptInDialogAction", {}, "Result", result);
}
void GameEvents::SkipButtonAction() { Send("SkipDetailedScoring", {}); }
void GameEvents::DetailedSummuryCheckBoxAction(std::string_view result) {
  Send("DetailedScoreCheckbox", {}, "Result", result);
}
void GameEvents::DetailedScoreHowToPlayAction(std::string_view result) {
  Send("DetailedScoreHowToPlayAction", {}, "Result", result);
}

void GameEvents::Log_GoldenHand_Used(int handScore, int previousHandScore) {
  Send("GoldenHand_Used", 1, "GoldenHandScore", handScore, "PrevHandScore", previousHandScore);
}
// The event name is built from the enumerator, so renaming one renames its event. GoldenHand gives
// GoldenHand_Used, the name that Log_GoldenHand_Used sends with the scores.
void GameEvents::Log_Powerup_Used(PowerupType type) { Send(std::string(Name(type)) + "_Used", 1); }
void GameEvents::PowerUpUsed(PowerupType type) {
  // These names are spelled out and do not follow the enumerators. Another type of power-up sends
  // nothing until it gets a line here.
  if (type == PowerupType::GoldenHand) Send("used_powerup_goldenHand", {});
  if (type == PowerupType::PointDoubler) Send("used_powerup_pointDoubler", {});
  if (type == PowerupType::Undo) Send("used_powerup_undo", {});
}
void GameEvents::PowerupManager_OnPowerupUsed(const std::string& itemId, int remainingUses) {
  // The remaining uses travel as text, not as a number.
  Send("UsedPowerup", {}, "id", itemId, "remainingUses", std::to_string(remainingUses));
}
}
