/*
 * Weighs the account on this device against the one an identity belongs to. ChoosePlayer fetches
 * the other account through CommandCall, brings both down to coins, league and level, and lets
 * IsCurrentBetter decide. The margins for that come from the title data, if it has them.
 */
#include "backend/auth/CompareAccountFlow.hpp"

#include "app/logs/LogicLog.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
void ChoosenResultData::Fields(Archive& a) {
  a("choosenCurrent", choosenCurrent), a("error", error);
  a("currentAccount", currentAccount), a("loadedAccount", loadedAccount);
}

// Null when the title data has no such settings; the margins then fall back to 500 coins and 3
// leagues.
static const AccountChooseSettings* Settings() {
  const auto& configuration = PlayFabManager::TitleData().configuration;
  return configuration && configuration->accountChooseSettings ? &*configuration->accountChooseSettings : nullptr;
}
int CompareAccountFlow::CoinsMargin() { return Settings() ? int(Settings()->CoinsMargin) : 500; }
int CompareAccountFlow::DiffLevelMargin() { return Settings() ? int(Settings()->DiffLevelMargin) : 3; }

bool CompareAccountFlow::IsCurrentBetter(const AccountWorth& current, const AccountWorth& loaded) {
  const bool isPoorer = loaded.coins < current.coins, isLower = loaded.league < current.league;
  // With the fallback margins, 1200 coins against 1600 in the same league tell nothing, so a
  // current level of 10 beats a loaded level of 4 although it is poorer.
  const bool coinsTell = std::abs(loaded.coins - current.coins) >= CoinsMargin(),
             leaguesTell = std::abs(loaded.league - current.league) >= DiffLevelMargin();
  // Coins are spent: a player of many evenings may have fewer than a new one.
  if (!coinsTell && !leaguesTell && loaded.level != current.level) return loaded.level < current.level;
  // Coins and league point the same way, or the loaded account is behind in neither; a full tie
  // therefore keeps the loaded one.
  if (isPoorer == isLower) return isPoorer;
  // They disagree from here on, and coins go first: 2000 in league 3 against a loaded 1000 in
  // league 5 keep the current account, as the difference of 1000 reaches the margin of 500.
  if (coinsTell) return isPoorer;
  if (leaguesTell) return isLower;
  return loaded.coins != current.coins ? isPoorer : isLower;
}

engine::Task<ChoosenResultData> CompareAccountFlow::ChoosePlayer(std::string identityToken) {
  const auto login = co_await CommandCall(identityToken);
  ChoosenResultData chosen;
  if (!login.result) {
    AuthorizationLogComponent::Instance().AddLog("Error in authorization of geting account data");
    chosen.error = login.error.ErrorMessage;
    co_return chosen;
  }
  const auto& info = login.result->InfoResultPayload;
  const auto league = info.UserData.find("leagueType");
  const bool hasLeague = league != info.UserData.end();
  const auto loadedLeague = hasLeague ? LeagueManager::ParseLeagueType(league->second.Value) : LeagueType::None;
  // A key that the account lacks is no failure: it counts as 0 coins or level 1.
  const auto number = [](const auto& map, const char* key, int64_t otherwise) {
    const auto found = map.find(key);
    return found == map.end() ? otherwise : int64_t(found->second);
  };
  const AccountWorth current{PlayFabManager::CurrencyBalance("CN"), int(LeagueManager::CurrentLeague()),
                             int(LevelManager::level())},
      loaded{number(info.UserVirtualCurrency, "CN", 0), int(loadedLeague),
             int(number(info.PlayerStatistics, "experienceLevel", 1))};
  // What follows "Level:" is the name of the league, not the experience level.
  chosen.currentAccount = {fmt::format("CN:{}", current.coins),
                           fmt::format("Level:{}", Name(LeagueManager::CurrentLeague()))};
  chosen.loadedAccount = {fmt::format("CN:{}", loaded.coins)};
  if (hasLeague) chosen.loadedAccount.push_back(fmt::format("Level:{}", Name(loadedLeague)));
  chosen.choosenCurrent = IsCurrentBetter(current, loaded);
  chosen.loadedId = login.result->PlayFabId;
  co_return chosen;
}
}
