#include "cloud/variables/ABTestOpponentEmojiReactions.hpp"

#include "app/assets/AssetIds.hpp"
#include "base/log.hpp"

namespace cribbage {
using Variable = ABTestPredefinedVariable;

static std::string EmojiNamed(const std::string& name) {
  const bool shaded = ABTestOpponentEmojiReactions::EmojiShadowsEnabled();
  const auto asset = "Emoji_Basic_" + name + (shaded ? "_Shadow" : "");
  EmojiNames known{};
  if (TryParse(asset, known, known)) return asset;
  LogError("LoadEmoji Exception = there is no emoji {}", name);
  return {};
}
static std::vector<std::string> SetOf(Variable variable) {
  std::vector<std::string> names, emojis;
  for (auto& problem : FromText(VariableManager::Text(variable), names)) LogWarning("emoji set: {}", problem);
  for (auto& name : names)
    if (auto emoji = EmojiNamed(name); !emoji.empty()) emojis.push_back(std::move(emoji));
  return emojis;
}

Json ABTestOpponentEmojiReactions::EmojiTriggers() {
  const auto triggers = ParseJson(VariableManager::Text(Variable::EmojiReactionsTriggers));
  return triggers && triggers->is_array() ? *triggers : Json::array();
}
const std::vector<std::string>& ABTestOpponentEmojiReactions::HappyEmojiSet() {
  static const auto set = SetOf(Variable::EmojiReactionsHappySet);
  return set;
}
const std::vector<std::string>& ABTestOpponentEmojiReactions::SadEmojiSet() {
  static const auto set = SetOf(Variable::EmojiReactionsSadSet);
  return set;
}
}
