#pragma once
#include "app/records/Tasks.hpp"
#include "backend/WaitForPlayFab.hpp"

namespace cribbage {
struct CollectDailyGoalRewardResult {
  std::string grantedItemId;
  void Fields(Archive& a);
};
struct DropTableResult {
  std::string ResultItemId;
  void Fields(Archive& a);
};
struct GrantSinglePlayerEventResponse {
  std::optional<ItemInstance> EventItem;
  void Fields(Archive& a);
};
struct SinglePlayerEventsConfigResponse {
  int MinLevel = 0;
  void Fields(Archive& a);
};

// Scripts of single features. They know what the replies mean.
struct PlayFabFeatureScripts {
  using Reply = PlayFabHandler<ExecuteCloudScriptResult>;
  using Text = const std::string&;
  using OptionalText = const std::optional<std::string>&;
  static void CollectGoalReward(Text commandName, EnumGoalType goalType, Text psVersion, Reply callBack);
  static void ProgressionTutorial(Text commandName, Text progressionVersion, Reply callBack);
  // Asked again with the same number, they bring the same gift.
  static WaitForPlayFabResult<CollectDailyGoalRewardResult> GetDailyGoalReward(Text requestId);
  static WaitForPlayFabResult<CollectDailyGoalRewardResult> GetweeklyGoalReward(Text requestId);

  static void GetActiveTournament(Text commandName, Text abTestVersion, Text abExperienceVersion,
                                  OptionalText abCrownsVersion, OptionalText rewardsConfigId, Reply callBack);
  static void GetTournamentData(Text commandName, Text abTestVersion, Reply callBack);
  static void GetTournamentParticipants(Text commandName, Reply callBack);
  static void UpdatePlayerInfo(Text commandName, const Json& info, Reply callBack);
  static void TestTournamentRequest(Text commandName, const Json& tournamentSettings, Reply callBack);

  // Null when there is none.
  static void GrantSinglePlayerEvent(Text configId, Text segmentName,
                                     std::function<void(const GrantSinglePlayerEventResponse*)> callback);
  static void GetSinglePlayerEventsConfig(Text configId,
                                          std::function<void(const SinglePlayerEventsConfigResponse*)> callback);
  static void EvaluateRandomResultTable(Text tableID, PlayFabHandler<DropTableResult> callback);
  static void GrantItem(Text itemId, std::function<void(const std::string& itemId, const PlayFabError*)> callback);
  static void GrantItemsFromClient(Text itemId, int count, std::function<void(bool)> callback);

  // Coins that the player has earned: they arrive, whatever becomes of the connection or the screen. `source` stands in
  // the data under "grants". The handler hears the balance once the back end has answered.
  using Earned = std::function<void(int64_t balance)>;
  static void Earn(Text source, int64_t coins, Earned handler = {});
  static void CollectCoinReward(int amount);
  static void LogLevelUp(int level, int64_t xp);
  static void LogCoinReward(Text source, int amount);
  static void RestoreFreeTickets(int amountToAdd, int restoreTimeMinutes, std::function<void()> handler);
};
}
