#include "app/assets/GameAssetConfig.hpp"

#include "app/assets/GameAssetData.hpp"

namespace cribbage {
REGISTER_ASSET(AssetTypeConfig::GeneralGameAsset, GameAssetConfig)

#define FIELD(name) a(#name, name)
void SceneObjectAssetData::Fields(Archive& a) { FIELD(assetName), FIELD(picture), FIELD(view); }
void GradientColor::Fields(Archive& a) { FIELD(gradientObjectId), FIELD(m_vertex1), FIELD(m_vertex2); }
void CardColorScheme::Fields(Archive& a) { FIELD(gradientColors); }
void CardStyleParametres::Picture::Fields(Archive& a) { FIELD(spriteID), FIELD(cardSprite); }
void CardStyleParametres::Back::Fields(Archive& a) { FIELD(gameMode), FIELD(cardSprite); }
void CardStyleParametres::Scheme::Fields(Archive& a) { FIELD(colorSiutsId), FIELD(cardColorScheme); }
void CardStyleParametres::Fields(Archive& a) {
  FIELD(cardStyleID), FIELD(isOnlySuitSprite), FIELD(useCommonSimpleRankImage);
  FIELD(cardFrontPrefab), FIELD(cardGoldBase), FIELD(cardDeckBase), FIELD(cardBackBase);
  FIELD(colorCardSchemeDatas), FIELD(cardSuitSprites), FIELD(cardSpites), FIELD(fontCard), FIELD(fontSpasing);
}
void GameBackgroundContainer::Part::Fields(Archive& a) { FIELD(objectNamePlace), FIELD(gameObject); }
void GameBackgroundContainer::Fields(Archive& a) { FIELD(assetID), FIELD(gameBackgroundObjects); }
void PegInfo::Fields(Archive& a) {
  FIELD(pegIcon), FIELD(pegCricleIcon), FIELD(pegABTestId);
  FIELD(playerPointTextColor), FIELD(playerPointTextColorOutline), FIELD(useOutlineOverCircle);
}
void GameAssetConfig::Fields(Archive& a) {
  FIELD(assetList), FIELD(cardStyles), FIELD(gameBackgrounds), FIELD(enemyPegs), FIELD(playerPegs);
  FIELD(difficultiesIconsPrefab), FIELD(difficultiesIconPrefabCommon), FIELD(medalSprites);
}
#undef FIELD

const GradientColor& CardColorScheme::GetGradientColorByID(std::string_view id) const {
  const auto* found = FindBy(gradientColors, &GradientColor::gradientObjectId, id);
  return found ? *found : gradientColors.at(0);
}

std::string GameAssetConfig::GetSceneObject(std::string_view assetName) const {
  const auto* found = FindBy(assetList, &SceneObjectAssetData::assetName, assetName);
  return found ? found->view : std::string();
}
std::string GameAssetConfig::GetAssetSprite(std::string_view assetId) const { return SpriteOf(assetList, assetId); }
std::string GameAssetConfig::GetMedalSprite(std::string_view spriteName) const {
  return SpriteOf(medalSprites, spriteName);
}

const CardStyleParametres& GameAssetConfig::GetCardFaceParametres(std::string_view styleId) const {
  const auto found =
      std::find_if(cardStyles.rbegin(), cardStyles.rend(), [&](auto& style) { return style.cardStyleID == styleId; });
  return found == cardStyles.rend() ? cardStyles.at(0) : *found;
}
const GameBackgroundContainer& GameAssetConfig::GetGameBackgroundObjects(std::string_view id) const {
  const auto* found = FindBy(gameBackgrounds, &GameBackgroundContainer::assetID, id);
  return found ? *found : gameBackgrounds.at(0);
}

PegInfo GameAssetConfig::GetPegInfo(std::string_view abTestId, bool isPlayer) const {
  const auto& pegs = isPlayer ? playerPegs : enemyPegs;
  const auto* found = FindBy(pegs, &PegInfo::pegABTestId, abTestId);
  if (!found) found = FindBy(pegs, &PegInfo::pegABTestId, "whiteAndYellow");
  return found ? *found : PegInfo();
}
}
