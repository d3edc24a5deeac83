#pragma once
#include "goals/slots/ProgressionData.hpp"

namespace cribbage {
// Progression and slots in the player's preferences, a line each with "]" between its fields.
struct ProgressionStorage {
  static Ptr<ProgressionData> UploadSavedProgressionData();  // with its slots; null for none
  static void SaveProgressionData(const ProgressionData& data);
  static void SaveGoalProgressionData(size_t index, const GoalProgressionData& goal);
  static void RemoveAllSavedProgression();
};
}
