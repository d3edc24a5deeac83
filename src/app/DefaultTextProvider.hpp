#pragma once
#include <string>

#include "app/assets/Asset.hpp"

namespace cribbage {
ENUMERATION(TextTypeEnum, RewardLocalSingleText, RewardLocalPluralText, RewardText, UnlockItemTitle,
            UnlockItemDescription)

// Turns a RewardType or an UnlockType into its text key, or into the plain name where that is what is shown.
struct DefaultTextProvider {
  static std::string GetMapTextById(TextTypeEnum textType, AssetId textId);
};
}
