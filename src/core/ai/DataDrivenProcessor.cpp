/*
 * Turns the weight trees of a profile into a number for one move, and draws one of several weighed
 * moves. CalculateWeight first puts a node's conditions to Evaluate, which walks their tree and
 * leaves the single comparisons to Compare, where the fetcher supplies the number. Choose works
 * apart from this, on candidates whose weights the caller has filled in.
 */
#include "core/ai/DataDrivenProcessor.hpp"

#include <numeric>

namespace cribbage {
std::string WeightedChoice::ToString() const {
  return std::accumulate(choices.begin(), choices.end(), fmt::format("W({})", weight),
                         [](std::string text, int choice) { return std::move(text) + std::to_string(choice); });
}

bool DataDrivenProcessor::Compare(const DataCondition& condition, const MoveContext& context, bool otherwise) const {
  if (condition.contextKey.empty()) return otherwise;
  // The cast cuts off the fraction, so a fetched 7.5 is Equal to 7 and not GreaterThan 7.
  const int value = static_cast<int>(contextValueFetcher->FetchValue(condition.contextKey, context, condition.measure));
  const std::string& comparison = condition.comparisonType;
  if (comparison == "Equal") return value == condition.comparison;
  if (comparison == "NotEqual") return value != condition.comparison;
  if (comparison == "LessThan") return value < condition.comparison;
  if (comparison == "LessThanOrEqual") return value <= condition.comparison;
  if (comparison == "GreaterThan") return value > condition.comparison;
  if (comparison == "GreaterThanOrEqual") return value >= condition.comparison;
  // An unknown comparison word is treated like a missing key.
  return otherwise;
}

bool DataDrivenProcessor::Evaluate(const std::vector<DataCondition>& conditions, const MoveContext& context,
                                   bool passOnAny) const {
  // Carried on: a condition without a key repeats the result of the one before it.
  bool result = true;
  for (auto& condition : conditions) {
    result = Compare(condition, context, result);
    // Children narrow a condition that holds; without children it stays true, because an empty
    // list passes in either mode.
    if (result) result = Evaluate(condition.conditions, context, condition.passOnAnyChild);
    // Passing on any stops at the first true, passing on all at the first false.
    if (result == passOnAny) return result;
  }
  return result;
}

float DataDrivenProcessor::CalculateWeight(const DataWeight& dataWeight, const MoveContext& context) const {
  // A failed condition silences the whole subtree, since the children are added only below.
  if (!Evaluate(dataWeight.conditions, context, dataWeight.passOnAnyCondition)) return 0;
  float sum = 0;
  for (auto& child : dataWeight.weights) sum += CalculateWeight(child, context);
  const std::string& operation = dataWeight.valueContextOperation;
  if (dataWeight.valueContextKey.empty() || operation.empty()) return sum + dataWeight.value;
  const float value =
      contextValueFetcher->FetchValue(dataWeight.valueContextKey, context, dataWeight.valueContextMeasure);
  if (operation == "Multiply") return sum + value * dataWeight.value;
  // With 4 from the children, a fetched 2 and a value of 1, Multiply gives 6, this one 12 and Add
  // 7.
  if (operation == "AddMultiplyChildren") return sum * (value + dataWeight.value);
  if (operation == "Add") return sum + (value + dataWeight.value);
  return sum;
}

WeightedChoice DataDrivenProcessor::Choose(SmallList<WeightedChoice>& weightedChoices, Random& random,
                                           float weightThreshold) {
  float best = std::numeric_limits<float>::lowest(), total = 0;
  for (auto& choice : weightedChoices) best = std::max(best, choice.weight);
  // With weights 10, 6 and 2 and a threshold of 0.5 the 2 goes. An empty list, or a threshold
  // above 1 with a positive best, leaves nothing and ends in the exception.
  std::erase_if(weightedChoices, [&](auto& choice) { return !(choice.weight >= best * weightThreshold); });
  if (weightedChoices.empty())
    throw std::logic_error(
        "Investigate how DataDrivenProcessor managed to hit a line of code that it shouldn't possibly be able to hit");
  for (size_t i = weightedChoices.size(); i-- > 0;) total += weightedChoices[i].weight;
  // Weights 10 and 6 make 16; a draw of 12 passes the 10 and lands with 2 in the 6. When the
  // weights are all 0, the first candidate is taken.
  float drawn = total * static_cast<float>(random.Range(0., 1.));
  for (auto& choice : weightedChoices) {
    if (drawn <= choice.weight) return choice;
    drawn -= choice.weight;
  }
  return weightedChoices.back();  // what is left over by rounding
}
}
