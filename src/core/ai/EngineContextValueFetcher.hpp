/*
 * Declares the fetcher that answers a profile's keys from a move's facts, with a logger for those
 * it can't answer properly.
 */
#pragma once
#include "core/ai/DataDrivenProcessor.hpp"
#include "core/ai/Logger.hpp"

namespace cribbage {
// The words in which profiles are written, and how they count. docs/ai-profiles.md lists them.
class EngineContextValueFetcher : public IContextValueFetcher {
 public:
  explicit EngineContextValueFetcher(std::shared_ptr<ILogger> logger = std::make_shared<EngineBasicLogger>())
      : logger(std::move(logger)) {}
  float FetchValue(const std::string& contextKey, const MoveContext& context, const std::string& measure) override;

 private:
  // Half turns 15 into 7.5; other words leave the number as it is, without a message.
  static float GetMeasuredValue(float number, const std::string& measure) {
    return measure == "Half" ? number / 2 : number;
  }
  int GetMeasuredValue(CardSpan cards, const std::string& measure, const MoveContext& context) const;
  std::shared_ptr<ILogger> logger;
};
}
