/*
 * Reads game payouts from the title data; the coins for a level are the same at each level.
 */
#include "progression/PayoutManager.hpp"

#include "app/AppController.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"

namespace cribbage {
const std::vector<PayoutInfo>& PayoutManager::payouts() { return *PlayFabManager::TitleData().payouts; }
// An index from 0; at() throws beyond the table and for negative numbers.
const PayoutInfo& PayoutManager::Payout(int difficulty) { return payouts().at(size_t(difficulty)); }
LevelPayoutInfo PayoutManager::LevelPayout(int level) { return {level, AppController::LevelUpCoinReward}; }
}
