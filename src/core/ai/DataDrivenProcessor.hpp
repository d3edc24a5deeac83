#pragma once
#include "base/random.hpp"
#include "core/ai/AIProfile.hpp"
#include "core/ai/MoveContext.hpp"

namespace cribbage {
// Turns a name of a profile into a number.
class IContextValueFetcher {
 public:
  virtual ~IContextValueFetcher() = default;
  virtual float FetchValue(const std::string& contextKey, const MoveContext& context, const std::string& measure) = 0;
};

// A move that may be drawn; the caller knows what its numbers choose.
struct WeightedChoice {
  WeightedChoice(float weight, SmallList<int> choices) : choices(std::move(choices)), weight(std::max(0.f, weight)) {}
  std::string ToString() const;
  SmallList<int> choices;
  float weight;
};

// Weighs moves by the trees of a profile and draws one.
class DataDrivenProcessor {
 public:
  explicit DataDrivenProcessor(std::unique_ptr<IContextValueFetcher> conditionValueFetcher)
      : contextValueFetcher(std::move(conditionValueFetcher)) {}
  bool Evaluate(const std::vector<DataCondition>& conditions, const MoveContext& context, bool passOnAny) const;
  float CalculateWeight(const DataWeight& dataWeight, const MoveContext& context) const;
  // Candidates below the threshold leave the list.
  static WeightedChoice Choose(SmallList<WeightedChoice>& weightedChoices, Random& random, float weightThreshold);

 private:
  bool Compare(const DataCondition& condition, const MoveContext& context, bool otherwise) const;
  std::unique_ptr<IContextValueFetcher> contextValueFetcher;
};
}
