#include <gtest/gtest.h>

#include "app/DefaultTextProvider.hpp"
#include "app/ItemTypes.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/localization/Pseudolocalizer.hpp"
#include "core/rules/Enums.hpp"
#include "tests/engine/run.hpp"
#include "ui/widgets/LocalizedText.hpp"

namespace cribbage {
TEST(StringTable, KeepsWhatTheFileMeans) {
  GameLocale locale;
  locale.Load();
  locale.ReadStrings(
      "greeting,\"say \"\"hi\"\"\\nfriend\"\r\nlist,\"a,b\"\nopen,\"x\rshut,y\"\n\n,\n,lost\nnone\n"
      "open,later\nspace , y\naccent,e\u0301\n");
  const GameLocale::Dictionary expected{{"GREETING", "say \"hi\"\nfriend"},
                                        {"LIST", "a,b"},
                                        {"OPEN", "x"},
                                        {"SHUT", "y"},
                                        {"SPACE ", " y"},
                                        {"ACCENT", "\u00e9"}};
  EXPECT_EQ(locale.StringTable(), expected);
}

struct Localization : testing::Test {
  LocalizationManager& manager = engine::TheWorld().Add("texts").Add<LocalizationManager>();
  void SetUp() override {
    manager.locales.at(0).assetTable = {{"LOGO", "star"}, {"Logo", "coin"}};
    RunFor(.1);
  }
};

TEST_F(Localization, StartsInTheLanguageOfTheDevice) {
  EXPECT_EQ(LocalizationManager::Language(), DeviceLanguage::English);
  EXPECT_EQ(LocalUserSettings::PreferredLanguage(), DeviceLanguage::English);
  EXPECT_EQ(LocalizationManager::LanguageName(), "English (United States)");
  EXPECT_EQ(LocalizationExtensionMethods::ToStringLoc(12480.5, "N1"), "12,480.5");
}

TEST_F(Localization, FindsTextsWhateverTheCaseOfTheirKey) {
  EXPECT_EQ(LocalizationManager::GetLocalizedString("string_unlock_powerup_undo"), "Undo");
  EXPECT_EQ(LocalizationManager::GetLocalizedString("nothing"), "[NOTHING]");
  EXPECT_EQ(LocalizationManager::GetLocalizedString("STRING_REWARD_XP", {40}), "40 XP");
  EXPECT_EQ(LocalizationManager::GetLocalizedString("STRING_REWARD_XP", {}), "UNEXPECTED");
  EXPECT_EQ(LocalizationManager::GetLocalizedAsset("logo"), "star");
  EXPECT_EQ(LocalizationManager::GetLocalizedAsset("none"), "");
}

TEST_F(Localization, EveryKeyOfTheCodeHasItsText) {
  for (auto type : {TextTypeEnum::RewardLocalSingleText, TextTypeEnum::RewardLocalPluralText})
    for (auto reward :
         {RewardType::Coins, RewardType::GoldenHand, RewardType::XP, RewardType::Undo, RewardType::PointDoubler})
      EXPECT_NE(LocalizationManager::GetLocalizedString(DefaultTextProvider::GetMapTextById(type, reward))[0], '[');
  for (auto type : {TextTypeEnum::UnlockItemTitle, TextTypeEnum::UnlockItemDescription})
    for (auto item : {UnlockType::DailyGoal, UnlockType::PointDoubler, UnlockType::Undo})
      EXPECT_NE(LocalizationManager::GetLocalizedString(DefaultTextProvider::GetMapTextById(type, item))[0], '[');
}

TEST_F(Localization, ALanguageWithoutTableFallsBackAndCanBeSeen) {
  int changes = 0;
  const auto hold = LocalizationManager::OnLocaleChanged().Subscribe([&] { ++changes; });
  auto& label = engine::TheWorld().Add("label").Add<Label>();
  label.Owner().Add<LocalizedText>().SetKey("STRING_UNLOCK_POWERUP_UNDO");
  LocalizationManager::SetLanguage(DeviceLanguage::French);
  LocalizationManager::SetLanguage(DeviceLanguage::French);
  EXPECT_EQ(changes, 1);
  EXPECT_TRUE(LocalizationManager::isMissingCurrentLanguage());
  EXPECT_EQ(label.text, "Undo");
  LocalizationManager::SetPseudolocLevel(PseudolocLevels::PSEUDOLOC_MISSING_LANGUAGES);
  EXPECT_TRUE(label.text.starts_with("[[¿¡")) << label.text;
  EXPECT_EQ(LocalizationManager::GetLocalizedString("nothing"), "[NOTHING]");
}

TEST(Pseudolocalizer, WrapsAndKeepsWhatIsNoLetter) {
  EXPECT_EQ(Pseudolocalizer::PseudolocalizeString(""), "[[¿¡¡¿]]");
  EXPECT_EQ(Pseudolocalizer::PseudolocalizeString("12!"), "[[¿¡12!¡¿]]");
}

TEST(TextFormat, FillsNumberedPlaces) {
  EXPECT_EQ(FormatText("{0}:{1:D2} {{{2:F1}}} {3:N0} {4:000}", {1, 2, 1.25, -1234567, 7}), "1:02 {1.2} -1,234,567 007");
  for (auto* wrong : {"{1}", "{0", "0}", "{x}", "{0:Q}"}) EXPECT_ANY_THROW(FormatText(wrong, {1})) << wrong;
}
}
