#pragma once
#include "app/assets/Asset.hpp"
#include "base/archive.hpp"

namespace cribbage {
ENUMERATION(DeviceScreenType, Ipad, IPhoneX, AndroidWidePhone, Other)
ENUMERATION(PopperType, Offers, Perks, Leaderboard, PiggyBank)

// In units of the screen; heights count downwards from where the template hangs its object.
struct CardScheme {
  float cardScale = 1, cardSpacing = 0, cribPanelY = 0, handPanelY = 0, scaleCribPanel = 1, playerScoreY = 0;
  void Fields(Archive& a);
};
struct PowerUpSchemeData {
  float powerUpPositionX = 0, cribPositionX = 0, powerUpHelperArrowX = 0;
  bool setActiveScaleIcon = false;
  void Fields(Archive& a);
};
struct PoppersScaleData {
  struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
    void Fields(Archive& a);
  };
  PopperType type{};
  float scaleSize = 1, layoutSpacing = 0;
  Padding offset;
  void Fields(Archive& a);
};

// Fits the table to the shape of the screen and to experiments.
class GameSceneCheme : public Asset {
 public:
  static const GameSceneCheme& Get();
  const CardScheme& GetCardSchemeData() const;
  const PowerUpSchemeData& GetPowerUpSchemeData() const;
  // Null when the scheme or the type is unknown; no name is "Default".
  const PoppersScaleData* GetPoppersScaleData(const std::string& schemeName, PopperType type) const;
  static DeviceScreenType GetDeviceType();
  void Fields(Archive& a);

  struct CardUISchme {
    DeviceScreenType cardSchemeType{};
    CardScheme cardScheme;
    void Fields(Archive& a);
  };
  struct CardSchemeData {
    std::string schemeID;
    std::vector<CardUISchme> cardUISchmes;
    void Fields(Archive& a);
  };
  struct PowerUpSchemeByDevice {
    DeviceScreenType deviceType{};
    PowerUpSchemeData powerUpScheme;
    void Fields(Archive& a);
  };
  struct PowerUpScheme {
    std::string powerUpSchemeId;
    std::vector<PowerUpSchemeByDevice> powerUpScheme;
    void Fields(Archive& a);
  };
  struct PoppersScaleScheme {
    std::string name;
    std::vector<PoppersScaleData> poppersScaleDatas;
    void Fields(Archive& a);
  };
  std::vector<CardSchemeData> cardSchemeDatas;
  std::vector<PowerUpScheme> powerUpSchemeDatas;
  std::vector<PoppersScaleScheme> poppersScaleSchemes;
};
}
