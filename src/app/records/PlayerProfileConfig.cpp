#include "app/records/PlayerProfileConfig.hpp"

namespace cribbage {
// Names of members are matched in any case: "HudConfig" is "hudConfig".
template <class T>
static void AnyCase(Archive& a, std::string name, T& value) {
  a(name.c_str(), value);
  if (!a.Reading()) return;
  name.front() = char(std::toupper(name.front()));
  a(name.c_str(), value);
}
template <class E>
static void Variant(Archive& a, const char* name, E& value) {
  std::string text(Name(value));
  AnyCase(a, name, text);
  if (!a.Reading()) return;
  for (auto& [known, number] : NamesOf(value).Members())
    if (std::equal(known.begin(), known.end(), text.begin(), text.end(),
                   [](char x, char y) { return std::tolower(x) == std::tolower(y); }))
      value = E(number);
}

void HudConfig::Fields(Archive& a) {
  Variant(a, "inGameProfileScreenVariant", InGameProfileScreenVariant);
  Variant(a, "inGameChallengeScreenVariant", InGameChallengeScreenVariant);
  AnyCase(a, "toastMessagesEnabled", ToastMessagesEnabled), AnyCase(a, "breadcrumbsEnabled", BreadcrumbsEnabled);
}
void PlayerProfileConfig::Fields(Archive& a) {
  AnyCase(a, "playerProfileEnabled", PlayerProfileEnabled), AnyCase(a, "tabsConfig", TabsConfig);
  AnyCase(a, "statisticsUnlockLevel", StatisticsUnlockLevel), AnyCase(a, "hudConfig", HudConfig);
}
}
