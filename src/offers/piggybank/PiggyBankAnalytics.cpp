#include "offers/piggybank/PiggyBankAnalytics.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/utils/Numbers.hpp"
#include "backend/PlayFabManager.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
using engine::Preferences;
static std::string AboutFlag() { return "pb.was_shown_" + PlayFabManager::PlayFabId(); }
static std::string GamesKey() { return "pg.passed_games_" + PlayFabManager::PlayFabId(); }
static int Rounded(int coins) { return RoundCalculation::RoundedCalculation(float(coins), 25); }

void PiggyBankAnalytics::CheckOnFirstTimeUnlockPiggyBank(bool isCurrentUser) {
  if (Preferences::Has(AboutFlag())) return;
  AnalyticsManager::PB_Unlocked(isCurrentUser ? "current_user" : "new_user");
  Preferences::Set(AboutFlag(), 1);
}
void PiggyBankAnalytics::CheckOnAnalyticInGamePassed(const PiggyBankCustomData& bank) {
  const int games = Preferences::Int(GamesKey()) + 1;
  if (bank.TotalReward == bank.Max) AnalyticsManager::PB_MaxBalanceReached(games);
  if (bank.Min < bank.TotalReward && bank.TotalReward - bank.LastAddedReward < bank.Min)
    AnalyticsManager::PB_MinBalanceReached(games);
  Preferences::Set(GamesKey(), games);
}
void PiggyBankAnalytics::OnExpiredPiggyBank(int coins) {
  AnalyticsManager::PB_Expired(Rounded(coins));
  ResetPiggyBank();
}
void PiggyBankAnalytics::OnPurchasePiggyBank(int coins) {
  AnalyticsManager::PB_Purchased(Rounded(coins));
  ResetPiggyBank();
}
void PiggyBankAnalytics::ResetPiggyBank() { Preferences::Set(GamesKey(), 0); }
}
