#include "app/records/AchievementConfig.hpp"

#include "base/log.hpp"

namespace cribbage {
int ProgressTrackingStrategyData::Count() const {
  const auto count = Parameters.find("Count");
  return count != Parameters.end() && count->is_number_integer() ? count->get<int>() : 0;
}
void ProgressTrackingStrategyData::Fields(Archive& a) { a("Id", Id), a("Parameters", Parameters); }
void AchievementRewardItem::Fields(Archive& a) { a("Type", Type), a("Id", Id), a("Amount", Amount); }
void AchievementTier::Fields(Archive& a) {
  a("Description", Description), a("ProgressTrackingStrategy", ProgressTrackingStrategy), a("Reward", Reward);
}
void AchievementUnlockRequirements::Fields(Archive& a) { a("MinExpLevel", MinExpLevel), a("MinLeague", MinLeague); }
void NativeAchievementIds::Fields(Archive& a) { a("iOS", iOS), a("Android", Android); }
void AchievementItemSpecification::Fields(Archive& a) {
  a("Id", Id), a("Title", Title), a("Description", Description);
  a("UnlockRequirements", UnlockRequirements), a("NativeAchievementIds", NativeAchievementIds), a("Tiers", Tiers);
}
static bool HasOnlyKnownPlaces(const std::string& text) {
  for (auto at = text.find('{'); at != text.npos; at = text.find('{', at + 1))
    if (text.compare(at, 7, "{Count}") != 0 && text.compare(at, 13, "{RoundsLimit}") != 0) return false;
  return true;
}
std::string AchievementItemSpecification::Fault() const {
  if (Tiers.empty()) return "it has no tier";
  if (!HasOnlyKnownPlaces(Description)) return "its text asks for something unknown";
  for (auto& tier : Tiers) {
    if (!HasOnlyKnownPlaces(tier.Description)) return "the text of a tier asks for something unknown";
    const auto& strategy = tier.ProgressTrackingStrategy;
    if (strategy.Id == ProgressStrategyType::None || !IsMember(strategy.Id)) return "a tier counts nothing known";
    if (strategy.Count() <= 0) return "a tier has no Count";
  }
  return {};
}

void LootBoxItem::Fields(Archive& a) { a("itemId", itemId), a("amount", amount), a("itemWeight", itemWeight); }
void LootBoxTier::Fields(Archive& a) { a("unlockLevel", unlockLevel), a("lootBoxItems", lootBoxItems); }
void LootBox::Fields(Archive& a) { a("assetName", assetName), a("lootBoxTiers", lootBoxTiers); }
void LootBoxContainer::Fields(Archive& a) { a("lootBoxes", lootBoxes); }
void AchievementTestConfig::Fields(Archive& a) { a("AvailableAchievements", AvailableAchievements); }

// Each apart: one that this version can't read must not cost the player the others.
static std::vector<AchievementItemSpecification> Playable(const std::vector<Json>& all) {
  std::vector<AchievementItemSpecification> playable;
  for (auto& one : all) {
    AchievementItemSpecification read;
    const auto problems = FromJson(one, read);
    const auto fault = problems.empty() ? read.Fault() : problems.front();
    if (fault.empty())
      playable.push_back(std::move(read));
    else
      LogError("The achievement \"{}\" is left out: {}", read.Id, fault);
  }
  return playable;
}
void AchievementConfig::Fields(Archive& a) {
  if (a.Reading()) {
    std::vector<Json> all;
    a("Achievements", all);
    Achievements = Playable(all);
  } else {
    a("Achievements", Achievements);
  }
  a("AchievementConfigs", AchievementConfigs), a("AchievementLootBox", AchievementLootBox);
}
}
