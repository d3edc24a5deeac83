#pragma once
#include "app/records/ABTest.hpp"
#include "app/records/AchievementConfig.hpp"
#include "app/records/ActionProgressData.hpp"
#include "app/records/League.hpp"
#include "app/records/Levels.hpp"
#include "app/records/Perk.hpp"
#include "app/records/PlayerProfileConfig.hpp"
#include "app/records/SpinWheel.hpp"
#include "app/records/Tasks.hpp"
#include "app/records/UnlockableItem.hpp"

namespace cribbage {
struct AdConfiguration {  // what an impression is worth
  float InterstitialAdValue = .017f, RewardedVideoValue = .01f, BannerValue = .01f;
  void Fields(Archive& a);
};
struct PlayerStateConfiguration {
  unsigned offerPrice = 0;
  bool displayAds = false, incentiveDoubleXP = false, incentiveGoldenHands = false, incentiveCoins = false,
       freeStore = false;
  void Fields(Archive& a);
};
struct PlayerStates {
  PlayerStateConfiguration New, Lower, Middle, Upper2, Upper;
  void Fields(Archive& a);
};
struct AccountChooseSettings {
  int DiffLevelMargin = 3, CoinsMargin = 500;
  void Fields(Archive& a);
};
struct Configuration {
  struct AppSettings {
    unsigned DisableAdsSpendThreshold = 0, SpenderDefinition = 0;
    float LoadingAdWaitTime = 5;
    void Fields(Archive& a);
  };
  std::map<std::string, AdConfiguration> adImpressionRevenues;  // by platform, and "default"
  PlayerStates playerStates;
  AppSettings settings;
  std::optional<AccountChooseSettings> accountChooseSettings;
  void Fields(Archive& a);
  AdConfiguration ResolvedImpressionRev() const;
  float InterstitialAdValue() const { return ResolvedImpressionRev().InterstitialAdValue; }
  float BannerValue() const { return ResolvedImpressionRev().BannerValue; }
  float RewardedVideoValue() const { return ResolvedImpressionRev().RewardedVideoValue; }
};
struct ContactUsInfo {
  std::string url, tags, categoryFilter;
  void Fields(Archive& a);
};

struct GoalConfig {
  std::string newGoalTime = "10:00:00";
  int minPlayTimeInSeconds = 3600;
  void Fields(Archive& a);
};
struct WeeklyGoalConfig {
  std::string newGoalTime = "00:00:00";
  int newGoalDay = 1, minPlayTimeInSeconds = 3600;
  void Fields(Archive& a);
};
struct ClientConfig {
  std::string dailyGoalList;
  GoalConfig goalConfig;
  WeeklyGoalConfig weeklyConfig;
  void Fields(Archive& a);
};
struct DefaultSettings {
  ClientConfig clientConfig;
  void Fields(Archive& a);
};

struct ChallengeGroup {  // of a league
  std::vector<Challenge> standard, random;
  void Fields(Archive& a);
};
struct GoalTypeDefinition {
  std::string reward, skip, spender;
  int currency = 0, coolDown = 0, spenderTime = 0;
  void Fields(Archive& a);
};
struct GoalDefinition {
  std::string ID;
  int weight = 0;
  ActionProgressData goal;
  void Fields(Archive& a);
};
struct ProgressionDefinition {
  std::vector<std::string> goals;
  std::string store;
  int goalCurrency = 0, startCurrency = 0;
  EnumProgressType type{};
  void Fields(Archive& a);
};
struct PiggyBankDefinition {
  int min = 0, max = 0, duration = 0, startReward = 0;
  std::vector<int> rewards;
  void Fields(Archive& a);
};
struct GrandNPODefinition {
  std::string defOffer, offerByRules;
  std::vector<std::string> inventory;
  void Fields(Archive& a);
};
struct NewPlayerOfferDefinition {
  std::map<std::string, int> unlockLevels;
  std::map<std::string, GrandNPODefinition> offers;
  void Fields(Archive& a);
};
struct PromotionalOrderConfig {
  int defaultCapacity = 0;
  std::vector<std::map<std::string, std::string>> promotionalOrder;
  void Fields(Archive& a);
};
struct LumoraConfig {  // products of the club
  std::string basicIAP, newPlayerSale, resubscriptionSale;
  void Fields(Archive& a);
};

struct RVOfferFrequencyConfig {
  bool rvOfferEnabled = true;
  std::string rvOfferAppOpen = "EverySession", rvOfferBaseFrequency = "2", rvOfferRefusallPenalty = "[0, 1, 2]",
              rvOfferDailyCap = "0";
};

// A part of the title data. While its key is absent it reads as an empty one.
template <class T>
class TitlePart {
 public:
  TitlePart() = default;
  TitlePart(T part) : part(std::move(part)) {}
  explicit operator bool() const { return part.has_value(); }
  const T& operator*() const {
    static const T empty{};
    return part ? *part : empty;
  }
  const T* operator->() const { return &**this; }
  T& Change() { return part ? *part : part.emplace(); }
  std::optional<T> part;
};
template <class T>
using ById = std::map<std::string, T>;

// What the back end tells every player. What is still Json gets its shape from the feature that reads it.
struct TitleData {
  using DataContainer = Json;  // texts that hold JSON, by their keys
  TitleData() = default;
  explicit TitleData(std::string_view json);
  explicit TitleData(const DataContainer& container) { Initialize(container); }
  void Initialize(const DataContainer& container);
  static TitleData OverrideEmptyKeysWithFallbackData(const TitleData& data, const TitleData& fallback);
  void Fields(Archive& a);

  unsigned version = 0;
  TitlePart<Configuration> configuration;
  TitlePart<std::vector<ABTest>> abTests;
  TitlePart<std::map<LeagueType, ChallengeGroup>> challenges;
  TitlePart<ById<std::vector<LevelDefinition>>> levelDefinitions;
  TitlePart<std::vector<PayoutInfo>> payouts;
  TitlePart<std::vector<Perk>> perks;
  TitlePart<LeagueDefinition> leagues;
  TitlePart<std::vector<UnlockableItem>> unlockTable;
  TitlePart<ById<std::vector<UnlockableItem>>> unlockItemsByLevel;
  TitlePart<GoalLists> dailyGoals, weeklyGoals;
  TitlePart<ById<GoalLists>> dailyGoalsDefinitions;
  TitlePart<DefaultSettings> defaults;
  TitlePart<ContactUsInfo> contactUsInfo;
  TitlePart<Json> bonusOfferConfig;  // the one that a variable chose
  RVOfferFrequencyConfig rvOfferFrequencyConfig;
  TitlePart<ById<PiggyBankDefinition>> piggyBankDefinitions;
  TitlePart<ById<ProgressionDefinition>> progressionDefinitions;
  TitlePart<std::map<EnumGoalType, GoalTypeDefinition>> goalTypeDefinitions;
  TitlePart<ById<std::map<EnumGoalType, std::vector<GoalDefinition>>>> goalDefinitions;
  TitlePart<std::vector<GoalDefinition>> ftueGoals;
  TitlePart<NewPlayerOfferDefinition> newPlayerOffer;
  TitlePart<Json> socialSharingData;
  TitlePart<ById<ById<bool>>> scoringBreakdownConfig;  // by id and the name of a ScorintType
  TitlePart<ById<PromotionalOrderConfig>> promotionalAreaConfig;
  TitlePart<ById<ById<std::string>>> noAdsProductConfig;
  TitlePart<SpinWheelABTestConfig> spinWheelABTestConfig;
  TitlePart<Json> tournamentCrownsSeasonsConfig;
  TitlePart<ById<LumoraConfig>> lumoraSubscriptionConfig;
  TitlePart<ById<PlayerProfileConfig>> playerProfileConfigs;
  TitlePart<AchievementConfig> achievementConfig;
  TitlePart<LeaguesConfigId> leaguesConfigId;
  TitlePart<Json> aiDifficultyByLeagueConfig, aiDifficultyMatchStreakModifier;
};
}
