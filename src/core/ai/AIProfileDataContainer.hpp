#pragma once
#include <memory>

#include "core/ai/AIProfile.hpp"

namespace cribbage {
// The profiles of the data-driven players, by name and by difficulty.
class AIProfileDataContainer {
 public:
  using Profile = std::shared_ptr<const DataAIProfile>;
  struct NamedData {
    std::string name;
    Profile data;
  };

  // Both throw when the text is no such file. A profile read later replaces one of the same name.
  void AddProfiles(const std::string& json);
  void AddMap(const std::string& json);

  NamedData GetData(int difficultyLevel) const;  // the nearest one mapped; none when nothing is mapped
  static int GetLegacyDifficulty(const DataAIProfile& aiProfile, const std::string& name);
  Profile FromName(const std::string& name) const;  // null when there is none
  const std::map<std::string, std::shared_ptr<DataAIProfile>>& GetAll() const { return byName; }
  std::vector<NamedData> GetAllSorted() const;

 private:
  std::map<std::string, std::shared_ptr<DataAIProfile>> byName;
  std::map<int, NamedData> profileByDifficulty;
};
}
