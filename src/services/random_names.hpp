#pragma once
#include <set>
#include <string>
#include <vector>

#include "base/random.hpp"

namespace cribbage {
class IRandomNameGenerationStrategy {
 public:
  virtual ~IRandomNameGenerationStrategy() = default;
  virtual std::string GetRandomName() = 0;
};

// Joins an adjective and a noun of a table: a column for each, and one of names that must never come out.
class CsvResourceNameGenerationStrategy : public IRandomNameGenerationStrategy {
 public:
  explicit CsvResourceNameGenerationStrategy(const std::string& asset);
  std::string GetRandomName() override { return GetRandomName(Rng()); }
  std::string GetRandomName(Random& random) const;
  const std::vector<std::string>& Adjectives() const { return _adjectives; }
  const std::vector<std::string>& Objects() const { return _objects; }
  bool IsExcluded(const std::string& name) const { return _exclusions.contains(name); }

 private:
  std::vector<std::string> _adjectives, _objects;
  std::set<std::string> _exclusions;
};
}
