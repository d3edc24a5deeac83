#pragma once
#include "app/records/ActionProgressData.hpp"
#include "core/rules/ScoreAction.hpp"

namespace cribbage {
// What players read of goals and combinations.
struct ActionProgressLocalization {
  static constexpr auto STRAIGHT_SCORE = "Straight";
  static const char* GetScoreLocalization(ScoreAction action);  // "Pairs"; empty for none
  static std::string GetLocalizationDescription(const ActionProgressData& data);
};
}
