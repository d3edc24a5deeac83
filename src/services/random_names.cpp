#include "services/random_names.hpp"

#include "base/log.hpp"
#include "base/text.hpp"
#include "engine/files.hpp"

namespace cribbage {
CsvResourceNameGenerationStrategy::CsvResourceNameGenerationStrategy(const std::string& asset) {
  const auto table = engine::ReadFile(engine::AssetPath(asset));
  if (!table) LogError("no names in {}", asset);
  for (auto& line : base::Split(table.value_or(""), '\n')) {
    auto cells = base::Split(line, ',');
    cells.resize(std::max<size_t>(cells.size(), 3));
    if (!cells[0].empty()) _adjectives.push_back(cells[0]);
    if (!cells[1].empty()) _objects.push_back(cells[1]);
    if (!cells[2].empty()) _exclusions.insert(cells[2]);
  }
}

std::string CsvResourceNameGenerationStrategy::GetRandomName(Random& random) const {
  const auto any = [&](const std::vector<std::string>& words) {
    return words.empty() ? std::string() : words[size_t(random.Range(0, int(words.size())))];
  };
  constexpr int kTries = 100;  // a table may exclude all that it makes
  for (int i = 0; i < kTries; ++i)
    if (auto name = any(_adjectives) + any(_objects); !name.empty() && !IsExcluded(name)) return name;
  return fmt::format("Player{}", random.Range(1000, 10000));
}
}
