#include "app/records/TitleData.hpp"

#include "app/SystemInfoManager.hpp"
#include "app/records/LeagueInfo.hpp"
#include "base/log.hpp"

namespace cribbage {
void ABTest::Bucket::Fields(Archive& a) { a("name", name), a("value", value); }
void ABTest::Fields(Archive& a) {
  a("name", name), a("shortName", shortName), a("buckets", buckets);
  a("resolveToBucket", resolveToBucket), a("newUsersOnly", newUsersOnly);
}
void JoinedABTests::Fields(Archive& a) { a("bucket", bucket), a("cohort", cohort); }
void AdConfiguration::Fields(Archive& a) {
  a("InterstitialAdValue", InterstitialAdValue), a("RewardedVideoValue", RewardedVideoValue);
  a("BannerValue", BannerValue);
}
void PlayerStateConfiguration::Fields(Archive& a) {
  a("offerPrice", offerPrice), a("displayAds", displayAds), a("incentiveDoubleXP", incentiveDoubleXP);
  a("incentiveGoldenHands", incentiveGoldenHands), a("incentiveCoins", incentiveCoins), a("freeStore", freeStore);
}
void PlayerStates::Fields(Archive& a) {
  a("New", New), a("Lower", Lower), a("Middle", Middle), a("Upper2", Upper2), a("Upper", Upper);
}
void AccountChooseSettings::Fields(Archive& a) { a("DiffLevelMargin", DiffLevelMargin), a("CoinsMargin", CoinsMargin); }
void Configuration::AppSettings::Fields(Archive& a) {
  a("DisableAdsSpendThreshold", DisableAdsSpendThreshold), a("LoadingAdWaitTime", LoadingAdWaitTime);
  a("SpenderDefinition", SpenderDefinition);
}
void Configuration::Fields(Archive& a) {
  a("adImpressionRevenues", adImpressionRevenues), a("playerStates", playerStates), a("settings", settings);
  a("accountChooseSettings", accountChooseSettings);
}
void ContactUsInfo::Fields(Archive& a) { a("url", url), a("tags", tags), a("categoryFilter", categoryFilter); }
void LevelDefinition::Fields(Archive& a) { a("level", level), a("xp", xpThreshold); }
void PayoutInfo::Fields(Archive& a) {
  a("d", difficulty), a("l", loss), a("w", win), a("ff", forfeit), a("bs", skunkBonus), a("bds", doubleSkunkBonus);
  a("pct", xpBonusPercent);
}
void League::Fields(Archive& a) {
  a("id", id), a("name", name), a("type", type), a("level", level), a("difficulty", difficulty);
  a("reward", reward), a("icon", icon), a("migrateToLeague", migrateToLeague);
}
void LeagueDefinition::Fields(Archive& a) { a("leagues", leagues), a("leagues249", leagues249); }
void DataLeague::Fields(Archive& a) { a("leagueType", leagueType), a("leagueCost", leagueCost); }
void DataDifficultyLeague::Fields(Archive& a) { a("difficultyType", difficultyType), a("dataLeague", dataLeague); }
void LeaguesConfigId::Fields(Archive& a) { a("dataDifficultyLeague", dataDifficultyLeague); }
void UnlockableItem::Fields(Archive& a) { a("ID", ID), a("Level", Level), a("Item", Item), a("MinGames", MinGames); }
void GoalConfig::Fields(Archive& a) { a("newGoalTime", newGoalTime), a("minPlayTimeInSeconds", minPlayTimeInSeconds); }
void WeeklyGoalConfig::Fields(Archive& a) {
  a("newGoalTime", newGoalTime), a("newGoalDay", newGoalDay), a("minPlayTimeInSeconds", minPlayTimeInSeconds);
}
void ClientConfig::Fields(Archive& a) {
  a("dailyGoalList", dailyGoalList), a("goalConfig", goalConfig), a("weeklyConfig", weeklyConfig);
}
void DefaultSettings::Fields(Archive& a) { a("clientConfig", clientConfig); }
void ChallengeGroup::Fields(Archive& a) {
  a("standard", standard), a("random", random);
  for (auto& challenge : random) challenge.isTemplate = true;
}
void GoalTypeDefinition::Fields(Archive& a) {
  a("reward", reward), a("currency", currency), a("skip", skip), a("spender", spender), a("coolDown", coolDown);
  a("spenderTime", spenderTime);
}
void GoalDefinition::Fields(Archive& a) { a("ID", ID), a("weight", weight), a("goal", goal); }
void ProgressionDefinition::Fields(Archive& a) {
  a("goals", goals), a("store", store), a("goalCurrency", goalCurrency), a("startCurrency", startCurrency);
  a("type", type);
}
void PiggyBankDefinition::Fields(Archive& a) {
  a("min", min), a("max", max), a("duration", duration), a("startReward", startReward), a("rewards", rewards);
}
void GrandNPODefinition::Fields(Archive& a) {
  a("defOffer", defOffer), a("inventory", inventory), a("offerByRules", offerByRules);
}
void NewPlayerOfferDefinition::Fields(Archive& a) { a("unlockLevels", unlockLevels), a("offers", offers); }
void PromotionalOrderConfig::Fields(Archive& a) {
  a("defaultCapacity", defaultCapacity), a("promotionalOrder", promotionalOrder);
}
void LumoraConfig::Fields(Archive& a) {
  a("basicIAP", basicIAP), a("newPlayerSale", newPlayerSale), a("resubscriptionSale", resubscriptionSale);
}

static const ABTest::Bucket* BucketAt(const ABTest& test, int index) {
  if (index >= 0 && index < test.NumberOfBuckets()) return &test.buckets[size_t(index)];
  LogError("Failed to get bucket {} from test {}", index, test.name);
  return nullptr;
}
std::string ABTest::NameForBucket(int index) const {
  const auto* bucket = BucketAt(*this, index);
  return bucket ? bucket->name : "Unknown";
}
Json ABTest::ValueForBucket(int index) const {
  const auto* bucket = index < 0 ? nullptr : BucketAt(*this, index);
  return bucket ? bucket->value : Json();
}

void LeagueInfo::Fields(Archive& a) { a("medalCount", medalCount), a("currentId", currentId), a("nextId", nextId); }
void Perk::Fields(Archive& a) {
  a("id", id), a("type", type), a("title", title), a("description", description);
  a("filters", filters), a("properties", properties);
}

AdConfiguration Configuration::ResolvedImpressionRev() const {
  auto found = adImpressionRevenues.find(SystemInfoManager::PlatformIdentifer());
  if (found == adImpressionRevenues.end()) found = adImpressionRevenues.find("default");
  return found == adImpressionRevenues.end() ? AdConfiguration() : found->second;
}
}
