#pragma once
#include "cloud/variables/Experiments.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
// Whether the player's counts are explained step by step.
// FIXME: the question that offers it, its skip button and the records of a round's counts are missing.
struct EORScoringController {
  static inline bool AvalibleToShow = true;  // the question
  static bool DetailedScoringEnabled() {
    const bool forAll = ABScoringBreakDown::GetScoringTypeState(ScorintType::DetailedScoringForAllEnable);
    return ABScoringBreakDown::GetScoringTypeState(ScorintType::DetailedScoringEnable) &&
           engine::Preferences::Int("eor_detailed_scoring", forAll) == 1;
  }
  static void SetDetailedScoringEnabled(bool enabled) {
    if (!ABScoringBreakDown::GetScoringTypeState(ScorintType::DetailedScoringForAllEnable))
      engine::Preferences::Set("eor_detailed_scoring", int(enabled));
  }
  static void SetFTUEBreakDownSummaryGameIndex(int index) { engine::Preferences::Set("eor_ftue_summury_index", index); }
};
}
