#pragma once
#include "app/records/LeagueInfo.hpp"
#include "app/records/PlayFab.hpp"

namespace cribbage {
// Progress that the back end confirms: unlocked items, challenges, the league, and items that are used up.
struct PlayFabProgress {
  using Ids = std::vector<std::string>;
  using Success = std::function<void(bool)>;
  using ItemError = std::function<void(const std::string& error)>;  // empty: it was used

  static Ids UnlockedItems();  // those that wait for the back end too
  static void UnlockItem(const std::string& id, Success handler = {});
  static void UnlockItems(const Ids& ids, Success handler = {});
  static Ids CleanupUnlockList(const Ids& ids);
  static void SendUnlockRequest(const Ids& ids, Success handler);
  static void ProcessUnlockQueue();

  static bool HasCompletedChallenge(const std::string& id);
  static Ids CompletedChallenges();
  static void CompleteChallenge(const std::string& id);

  static const cribbage::LeagueInfo& LeagueInfo();
  static void LeagueAddMedals(int count);
  static void LeagueLevelUp(const std::string& id);
  static void LeagueReset(const std::string& current, const std::string& next);

  static int GetItemBalance(const std::string& itemId);
  static int GoldenHandBalance() { return GetItemBalance("golden.hand"); }
  // One use. Whatever becomes of the answer, a use that was paid is not paid again.
  static void ConsumeItem(const std::string& itemId, ItemError handler);
  static void GiveBackUse(const std::string& itemId);  // paid, but it could have no effect any more
  static void SettleUses();                            // asks again for those whose answer was lost
  static void ConsumeGoldenHand(ItemError handler) { ConsumeItem("golden.hand", std::move(handler)); }
};
}
