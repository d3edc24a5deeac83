#pragma once
#include "app/records/ActionProgressData.hpp"

namespace cribbage {
// A running goal in one line: "n:5|a:PlayerScore|t:Crib|s:Pair|progress:2".
struct ActionProgressDataConvertore {
  static std::string ConvertToSaveData(const ActionProgressData& data);
  static ActionProgressData ConvertSavedData(const std::string& text);  // throws for what can't be read
};
}
