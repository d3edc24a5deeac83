#include "core/ai/AIProfileDataContainer.hpp"

#include <charconv>

#include "base/log.hpp"

namespace cribbage {
template <class T>
static T ReadFile(const std::string& json) {
  T read;
  const auto problems = FromText(json, read, NamedForm);
  if (!problems.empty()) throw std::invalid_argument(problems.front());
  return read;
}

void AIProfileDataContainer::AddProfiles(const std::string& json) {
  for (auto& [name, profile] : ReadFile<DataAIRoot>(json).profileByName)
    byName[name] = std::make_shared<DataAIProfile>(std::move(profile));
}

void AIProfileDataContainer::AddMap(const std::string& json) {
  const Json map = ReadFile<Json>(json);
  for (auto& [key, name] : map.items()) {
    int difficulty = 0;
    const char* end = key.data() + key.size();
    const auto read = std::from_chars(key.data(), end, difficulty);
    const auto found = name.is_string() ? byName.find(name.get<std::string>()) : byName.end();
    if (read.ec != std::errc() || read.ptr != end || found == byName.end()) continue;
    profileByDifficulty[difficulty] = {found->first, found->second};
    if (!found->second->legacyDifficulty) found->second->legacyDifficulty = difficulty;
  }
  if (profileByDifficulty.empty()) throw std::invalid_argument("no difficulty has a profile");
  LogInfo("[Load] set max and min difficulty: max: {}, min: {}", profileByDifficulty.rbegin()->first,
          profileByDifficulty.begin()->first);
}

AIProfileDataContainer::NamedData AIProfileDataContainer::GetData(int difficultyLevel) const {
  LogDebug("[AIProfileDataContainer][GetData] for difficlty: {}", difficultyLevel);
  if (profileByDifficulty.empty()) return {};
  auto next = profileByDifficulty.upper_bound(difficultyLevel);
  if (next == profileByDifficulty.begin()) {
    LogInfo("[GetData] diff: {}, less than we have, will use: {}", difficultyLevel, next->first);
    return next->second;
  }
  const auto& [mapped, profile] = *std::prev(next);
  if (mapped != difficultyLevel && next == profileByDifficulty.end())
    LogInfo("[GetData] diff: {}, more than we have, will use: {}", difficultyLevel, mapped);
  return profile;
}

int AIProfileDataContainer::GetLegacyDifficulty(const DataAIProfile& aiProfile, const std::string& name) {
  if (aiProfile.legacyDifficulty) return *aiProfile.legacyDifficulty;
  LogError("Asked for a LegacyDifficulty for AI Profile {} but it didn't show up in the AIProfileMap, defaulting to 6",
           name);
  return 6;
}

AIProfileDataContainer::Profile AIProfileDataContainer::FromName(const std::string& name) const {
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}
std::vector<AIProfileDataContainer::NamedData> AIProfileDataContainer::GetAllSorted() const {
  std::vector<NamedData> sorted;
  for (auto& [name, profile] : byName) sorted.push_back({name, profile});
  std::ranges::stable_sort(sorted, {}, [](auto& entry) { return entry.data->sortPriority; });
  return sorted;
}
}
