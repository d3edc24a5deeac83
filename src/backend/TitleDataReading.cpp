#include "app/records/TitleData.hpp"
#include "base/log.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
// The back end's key, and under which name the part is kept here.
template <class F>
static void EachTitlePart(F each) {
  using T = TitleData;
  const auto same = [&](const char* name, auto member) { each(name, name, member); };
  same("configuration", &T::configuration), same("abTests", &T::abTests), same("challenges", &T::challenges);
  same("levelDefinitions", &T::levelDefinitions), same("payouts", &T::payouts), same("perks", &T::perks);
  same("leagues", &T::leagues), same("unlockTable", &T::unlockTable);
  same("unlockItemsByLevel", &T::unlockItemsByLevel), same("dailyGoals", &T::dailyGoals);
  same("dailyGoalsDefinitions", &T::dailyGoalsDefinitions), same("weeklyGoals", &T::weeklyGoals);
  same("defaults", &T::defaults), same("contactUsInfo", &T::contactUsInfo);
  same("bonusOfferConfig", &T::bonusOfferConfig), each("piggyBank", "piggyBankDefinitions", &T::piggyBankDefinitions);
  each("progressionSystem", "progressionDefinitions", &T::progressionDefinitions);
  each("goalTypes", "goalTypeDefinitions", &T::goalTypeDefinitions);
  each("goalsData", "goalDefinitions", &T::goalDefinitions), same("ftueGoals", &T::ftueGoals);
  same("newPlayerOffer", &T::newPlayerOffer), same("socialSharingData", &T::socialSharingData);
  same("scoringBreakdownConfig", &T::scoringBreakdownConfig), same("promotionalAreaConfig", &T::promotionalAreaConfig);
  same("noAdsProductConfig", &T::noAdsProductConfig), same("spinWheelABTestConfig", &T::spinWheelABTestConfig);
  same("tournamentCrownsSeasonsConfig", &T::tournamentCrownsSeasonsConfig);
  same("lumoraSubscriptionConfig", &T::lumoraSubscriptionConfig),
      same("playerProfileConfigs", &T::playerProfileConfigs);
  same("achievementConfig", &T::achievementConfig), same("leaguesConfigId", &T::leaguesConfigId);
  same("aiDifficultyByLeagueConfig", &T::aiDifficultyByLeagueConfig);
  same("aiDifficultyMatchStreakModifier", &T::aiDifficultyMatchStreakModifier);
}

void TitleData::Fields(Archive& a) {
  a("version", version);
  EachTitlePart([&](auto*, const char* name, auto member) { a(name, (this->*member).part); });
}

TitleData::TitleData(std::string_view json) {
  if (const auto container = ParseJson(json))
    Initialize(*container);
  else
    LogError("Failed to deserialize configuration: this is no JSON");
}

// One of several, by a variable, else the usual one.
static Json ChosenBonusOffer(const Json& all) {
  const auto id = VariableManager::GetVariable(ABTestPredefinedVariable::BonusRewardOfferSettings, "Default");
  if (!id.empty() && all.contains(id)) return all[id];
  return all.value("Default", Json::object());
}
static unsigned VersionOf(const Json& container) {
  const Json version = container.value("version", Json(0));  // a text in the reply of a login
  return unsigned(
      std::strtoul(version.is_string() ? version.get<std::string>().c_str() : version.dump().c_str(), nullptr, 10));
}
void TitleData::Initialize(const DataContainer& container) {
  try {
    EachTitlePart([&](const char* key, auto*, auto member) {
      const auto text = container.find(key);
      if (text == container.end() || !text->is_string()) return;
      const auto problems = FromText(text->template get_ref<const std::string&>(), (this->*member).Change());
      if (!problems.empty()) throw std::runtime_error(fmt::format("{}: {}", key, fmt::join(problems, "; ")));
    });
    if (bonusOfferConfig) bonusOfferConfig = ChosenBonusOffer(*bonusOfferConfig);
    version = VersionOf(container);
  } catch (const std::exception& error) {
    LogError("Failed to deserialize configuration: {}", error.what());
  }
}

TitleData TitleData::OverrideEmptyKeysWithFallbackData(const TitleData& data, const TitleData& fallback) {
  TitleData merged = data;
  EachTitlePart([&](auto*, auto*, auto member) {
    if (!(merged.*member)) merged.*member = fallback.*member;
  });
  return merged;
}
}
