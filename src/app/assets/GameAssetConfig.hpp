#pragma once
#include <array>
#include <vector>

#include "app/assets/Asset.hpp"
#include "base/archive.hpp"
#include "core/rules/Enums.hpp"

// How cards, pegs and the table look, by identifiers that experiments and the back end choose. Images are
// picture names, colours are names of the theme, object templates are view names; an empty name is none.
namespace cribbage {
struct SceneObjectAssetData {
  std::string assetName, picture, view;
  const std::string& GetAssetSprite() const { return picture; }
  void Fields(Archive& a);
};

struct GradientColor {
  std::string gradientObjectId, m_vertex1, m_vertex2;
  void Fields(Archive& a);
};
struct CardColorScheme {
  std::vector<GradientColor> gradientColors;
  const GradientColor& GetGradientColorByID(std::string_view id) const;  // the first one for an unknown id
  void Fields(Archive& a);
};
struct CardStyleParametres {
  struct Picture {
    std::string spriteID, cardSprite;
    void Fields(Archive& a);
  };
  struct Back {
    GameMode gameMode{};
    std::string cardSprite;
    void Fields(Archive& a);
  };
  struct Scheme {
    std::string colorSiutsId;
    CardColorScheme cardColorScheme;
    void Fields(Archive& a);
  };
  std::string cardStyleID;
  bool isOnlySuitSprite = false, useCommonSimpleRankImage = false;
  std::string cardFrontPrefab, cardGoldBase, cardDeckBase;
  std::vector<Back> cardBackBase;
  std::vector<Scheme> colorCardSchemeDatas;
  std::vector<Picture> cardSuitSprites, cardSpites;
  std::string fontCard;
  int fontSpasing = 0;
  void Fields(Archive& a);
};

struct GameBackgroundContainer {
  struct Part {
    BackgroundObjectPlace objectNamePlace{};
    std::string gameObject;
    void Fields(Archive& a);
  };
  std::string assetID;
  std::vector<Part> gameBackgroundObjects;
  void Fields(Archive& a);
};

struct PegInfo {
  std::string pegIcon, pegCricleIcon, pegABTestId, playerPointTextColor, playerPointTextColorOutline;
  bool useOutlineOverCircle = false;
  void Fields(Archive& a);
};

class GameAssetConfig : public Asset {
 public:
  std::vector<SceneObjectAssetData> assetList, medalSprites;
  std::vector<CardStyleParametres> cardStyles;
  std::vector<GameBackgroundContainer> gameBackgrounds;
  std::vector<PegInfo> enemyPegs, playerPegs;
  std::vector<std::string> difficultiesIconsPrefab;
  std::string difficultiesIconPrefabCommon;
  void Fields(Archive& a);

  std::string GetSceneObject(std::string_view assetName) const;
  std::string GetAssetSprite(std::string_view assetId) const;
  std::string GetMedalSprite(std::string_view spriteName) const;
  // Unknown identifiers give the first entry; an empty list throws.
  const CardStyleParametres& GetCardFaceParametres(std::string_view styleId) const;  // the last of that id
  const GameBackgroundContainer& GetGameBackgroundObjects(std::string_view id) const;
  PegInfo GetPegInfo(std::string_view abTestId, bool isPlayer) const;
  const std::string& GetCurrentDifficultyPrefab() const { return difficultiesIconPrefabCommon; }
};
}
