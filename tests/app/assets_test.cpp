
#include "app/AppManager.hpp"
#include "app/ItemTypes.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/assets/GameAssetConfig.hpp"
#include "app/assets/GameAssetData.hpp"
#include "app/assets/SaleAssets.hpp"
#include "engine/template.hpp"
#include "engine/widgets.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
TEST(Assets, AreFoundByTypeAndIdentifier) {
  const auto* dialog =
      AppManager::GetAssetByName<ObjectTemplate>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::ConfirmDialog);
  ASSERT_TRUE(dialog);
  EXPECT_EQ(dialog->view, "ConfirmDialog");
  EXPECT_FALSE(
      AppManager::GetAssetByName<SpriteAsset>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::ConfirmDialog));
  EXPECT_EQ(AppManager::GetAssetByName<SpriteAsset>(AssetTypeConfig::Emojis, EmojiNames::Emoji_Basic_Grin)->picture,
            "Emoji_Basic_Grin");
  for (GeneralUIAssetId missing : {GeneralUIAssetId::None, GeneralUIAssetId(70)})
    EXPECT_THROW(AppManager::GetAssetByName<ObjectTemplate>(AssetTypeConfig::GeneralUIView, missing),
                 std::out_of_range);
  EXPECT_FALSE(AppManager::GetAssetByName<Asset>(AssetTypeConfig(22)));
}

TEST(Assets, TheShippedLooksCanBeRead) {
  const auto* looks = AppManager::GetAssetByName<GameAssetConfig>(AssetTypeConfig::GeneralGameAsset, UnlockType::Undo);
  ASSERT_TRUE(looks);
  EXPECT_FALSE(looks->GetCardFaceParametres("").cardFrontPrefab.empty());
  for (bool player : {true, false}) EXPECT_FALSE(looks->GetPegInfo("", player).pegIcon.empty());
}

TEST(Assets, UnknownLooksFallBack) {
  GameAssetConfig looks;
  EXPECT_THROW(looks.GetCardFaceParametres("x"), std::out_of_range);
  EXPECT_EQ(looks.GetPegInfo("x", true).pegIcon, "");
  looks.cardStyles.resize(3);
  looks.cardStyles[0].fontSpasing = 1;
  looks.cardStyles[1].cardStyleID = looks.cardStyles[2].cardStyleID = "twice";
  looks.cardStyles[2].fontSpasing = 3;
  EXPECT_EQ(looks.GetCardFaceParametres("twice").fontSpasing, 3);
  EXPECT_EQ(looks.GetCardFaceParametres("unknown").fontSpasing, 1);
  looks.playerPegs = {{.pegIcon = "red", .pegABTestId = "red"}, {.pegIcon = "white", .pegABTestId = "whiteAndYellow"}};
  EXPECT_EQ(looks.GetPegInfo("red", true).pegIcon, "red");
  EXPECT_EQ(looks.GetPegInfo("blue", true).pegIcon, "white");
  looks.assetList = {{.assetName = "template", .view = "Felt"}, {.assetName = "image", .picture = "mat"}};
  EXPECT_EQ(looks.GetAssetSprite("image") + looks.GetAssetSprite("template") + looks.GetAssetSprite("none"), "mat");
}

TEST(Assets, SalesNameTheirTemplateInTheItemsData) {
  RevampedSaleAssets sales;
  sales.salePopperPrefabAsset = {{"spring", "SpringPopper"}};
  EXPECT_EQ(sales.GetPopperPrefab({{"extraData", R"({"difficulty": 2, "prefabId": "spring"})"}}), "SpringPopper");
  for (auto* extra : {"", "{}", "[1]", R"({"prefabId": "autumn"})", R"({"prefabId": 3})"})
    EXPECT_EQ(sales.GetPopperPrefab({{"extraData", extra}}), "") << extra;
  EXPECT_EQ(sales.GetPopperPrefab({}), "");
}

TEST(Assets, RewardsAndUnlocksHaveTexts) {
  const auto text = [](auto type, auto id) { return AppManager::GetMapedText(type, id); };
  EXPECT_EQ(text(TextTypeEnum::RewardLocalSingleText, RewardType::Undo), "STRING_REWARD_UNDO");
  EXPECT_EQ(text(TextTypeEnum::RewardLocalPluralText, RewardType::XP), "STRING_REWARD_XP");
  EXPECT_EQ(text(TextTypeEnum::RewardText, RewardType::GoldenHand), "Golden Hand");
  EXPECT_EQ(text(TextTypeEnum::RewardText, RewardType::XP), "XP");
  EXPECT_EQ(text(TextTypeEnum::UnlockItemTitle, UnlockType::GoldenHand), "");
  EXPECT_EQ(text(TextTypeEnum::UnlockItemDescription, UnlockType::Undo), "STRING_UNLOCK_POWERUP_DESCRIPTION_UNDO");
  EXPECT_EQ(text(TextTypeEnum::UnlockItemTitle, UnlockType::MoveHint), "MoveHint");
  EXPECT_EQ(text(TextTypeEnum(9), RewardType::Coins), "Coins");
}

TEST(Assets, AllThatCanBeOpenedHaveAView) {
  std::set<std::string> missing;
  for (auto* wanted : GameAssetDataHolder::Templates())
    if (!wanted->isService && !engine::HasView(wanted->view)) missing.insert(wanted->view);
  EXPECT_EQ(missing,
            (std::set<std::string>{"NewsDialog", "NotificationOfferDialog"}));  // names only, nobody opens them
}

TEST(Assets, APlaceholderNamesItselfAndCanBeClosed) {
  struct Screen : engine::Component {};
  Screen* screen = AppManager::AssetInstantiator().Instantiate<Screen>(ObjectTemplate("NoSuchScreen"));
  ASSERT_TRUE(screen);
  engine::Ref<Screen> ref(screen);
  RunFor(1);
  EXPECT_EQ(screen->Owner().Find("Title")->Get<engine::Label>()->text, "NoSuchScreen");
  screen->Owner().Find("Done")->Get<engine::Button>()->Click();
  RunUntil([&] { return !ref; });
}
}
