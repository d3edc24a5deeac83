#pragma once
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
struct ABTestOpponentEmojiReactions {
  static bool OpponentWidgetEnabled() { return VariableManager::Bool(ABTestPredefinedVariable::OpponentWidgetEnabled); }
  static bool EmojiShadowsEnabled() {
    return VariableManager::Bool(ABTestPredefinedVariable::EmojiReactionsShadowsEnabled);
  }
  // Descriptions as JSON: what can't be read is an empty list.
  static Json EmojiTriggers();
  // Names of pictures, put together on the first call.
  static const std::vector<std::string>& HappyEmojiSet();
  static const std::vector<std::string>& SadEmojiSet();
};
}
