#pragma once
#include "base/archive.hpp"
#include "base/event.hpp"
#include "engine/living.hpp"

namespace cribbage {
// Counts towards the target of one tier, for as long as it lives.
class IProgressTrackingStrategy : public engine::Living {
 public:
  virtual ~IProgressTrackingStrategy() = default;
  Event<> OnProgressChanged;
  virtual bool IsCompleted() const = 0;
  virtual int TargetValue() const = 0;
  virtual int CurrentValue() const = 0;
  virtual bool IsCurrentValueUpdatedInSession() const = 0;
  virtual Json StateForSerialization() const = 0;
  virtual void Initialize(const Json& parameters, const Json& state) = 0;  // state: null at the tier's beginning
  virtual void DebugCompleteCurrentTier() = 0;
  virtual void DebugSetLastButOneProgress() = 0;
};
}
