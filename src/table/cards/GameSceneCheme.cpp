#include "table/cards/GameSceneCheme.hpp"

#include "app/SystemInfoManager.hpp"
#include "app/assets/GameAssetData.hpp"
#include "cloud/variables/Experiments.hpp"
#include "engine/screen.hpp"
#include "ui/layout/ScreenFitting.hpp"

namespace cribbage {
#define FIELD(name) a(#name, name)
void CardScheme::Fields(Archive& a) {
  FIELD(cardScale), FIELD(cardSpacing), FIELD(cribPanelY), FIELD(handPanelY), FIELD(scaleCribPanel);
  FIELD(playerScoreY);
}
void PowerUpSchemeData::Fields(Archive& a) {
  FIELD(powerUpPositionX), FIELD(cribPositionX), FIELD(powerUpHelperArrowX), FIELD(setActiveScaleIcon);
}
void PoppersScaleData::Padding::Fields(Archive& a) { FIELD(left), FIELD(right), FIELD(top), FIELD(bottom); }
void PoppersScaleData::Fields(Archive& a) { FIELD(type), FIELD(scaleSize), FIELD(offset), FIELD(layoutSpacing); }
void GameSceneCheme::CardUISchme::Fields(Archive& a) { FIELD(cardSchemeType), FIELD(cardScheme); }
void GameSceneCheme::CardSchemeData::Fields(Archive& a) { FIELD(schemeID), FIELD(cardUISchmes); }
void GameSceneCheme::PowerUpSchemeByDevice::Fields(Archive& a) { FIELD(deviceType), FIELD(powerUpScheme); }
void GameSceneCheme::PowerUpScheme::Fields(Archive& a) { FIELD(powerUpSchemeId), FIELD(powerUpScheme); }
void GameSceneCheme::PoppersScaleScheme::Fields(Archive& a) { FIELD(name), FIELD(poppersScaleDatas); }
void GameSceneCheme::Fields(Archive& a) {
  FIELD(cardSchemeDatas), FIELD(powerUpSchemeDatas), FIELD(poppersScaleSchemes);
}
#undef FIELD

const GameSceneCheme& GameSceneCheme::Get() {
  static const auto scheme = [] {
    GameSceneCheme read;
    for (auto& problem : FromJson(GameAssetDataHolder::ReadConfiguration("GameSceneCheme"), read))
      LogError("GameSceneCheme.json {}", problem);
    return read;
  }();
  return scheme;
}

DeviceScreenType GameSceneCheme::GetDeviceType() {
  const engine::Vec screen = engine::TheScreen().Size();
  const float aspect = screen.x / screen.y;
  if (aspect < 1.4f) return DeviceScreenType::Ipad;
  if (SafeArea::IsInset()) return DeviceScreenType::IPhoneX;
  const bool android = SystemInfoManager::IsRuntimeAndroid() || SystemInfoManager::IsRuntimeEditor();
  return android && aspect > 1.85f ? DeviceScreenType::AndroidWidePhone : DeviceScreenType::Other;
}

// The last variant of the experiment's name with an entry for this screen; else the first variant's, or its first.
template <class Variant, class Entry>
static const Entry& Choose(const std::vector<Variant>& variants, std::string Variant::*id, const std::string& wanted,
                           std::vector<Entry> Variant::*entries, DeviceScreenType Entry::*screen) {
  const auto device = GameSceneCheme::GetDeviceType();
  const auto entryOf = [&](const Variant& variant) {
    const Entry* found = nullptr;
    for (auto& entry : variant.*entries)
      if (entry.*screen == device) found = &entry;
    return found;
  };
  const Entry* found = nullptr;
  for (auto& variant : variants)
    if (variant.*id == wanted)
      if (const Entry* entry = entryOf(variant)) found = entry;
  if (!found) found = entryOf(variants.at(0));
  return found ? *found : (variants.at(0).*entries).at(0);
}
const CardScheme& GameSceneCheme::GetCardSchemeData() const {
  return Choose(cardSchemeDatas, &CardSchemeData::schemeID, UITestVariableHolder::PlayerCardSize(),
                &CardSchemeData::cardUISchmes, &CardUISchme::cardSchemeType)
      .cardScheme;
}
const PowerUpSchemeData& GameSceneCheme::GetPowerUpSchemeData() const {
  return Choose(powerUpSchemeDatas, &PowerUpScheme::powerUpSchemeId, UITestVariableHolder::GamePowerUpButtonStyle(),
                &PowerUpScheme::powerUpScheme, &PowerUpSchemeByDevice::deviceType)
      .powerUpScheme;
}

const PoppersScaleData* GameSceneCheme::GetPoppersScaleData(const std::string& schemeName, PopperType type) const {
  const auto* scheme =
      FindBy(poppersScaleSchemes, &PoppersScaleScheme::name, schemeName.empty() ? "Default" : schemeName);
  if (!scheme) return nullptr;
  const auto& datas = scheme->poppersScaleDatas;
  const auto found = std::find_if(datas.begin(), datas.end(), [&](auto& data) { return data.type == type; });
  return found == datas.end() ? nullptr : &*found;
}
}
