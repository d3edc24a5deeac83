#include "tournaments/ui/CrownScrollAsset.hpp"

#include "app/AppManager.hpp"
#include "app/assets/GameAssetData.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "tournaments/TournamentSeason.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
REGISTER_ASSET(AssetTypeConfig::CrownScroll, CrownScrollAsset)

#define FIELD(name) a(#name, name)
void CrownSeasonBundle::Fields(Archive& a) {
  FIELD(crownSprites), FIELD(crownTablePanelImage), FIELD(popupCrownImage), FIELD(seasonsInfoPanelImage);
}
void CrownSeasonAsset::Fields(Archive& a) { FIELD(assetName), FIELD(crownSeasonBundle); }
void CrownItemAsset::Fields(Archive& a) { FIELD(assetName), FIELD(progressCrownItem); }
void CrownScrollAsset::Fields(Archive& a) { FIELD(seasonItem), FIELD(progressCrownItems), FIELD(crownSeasonAssets); }
#undef FIELD

static size_t bundleAsset;  // the current set, for all who ask

template <class List>
static auto LastNamed(const List& list, std::string_view name) {
  const auto found = std::find_if(list.rbegin(), list.rend(), [&](auto& entry) { return entry.assetName == name; });
  return found == list.rend() ? nullptr : &*found;
}
static std::string CrownOf(const CrownSeasonBundle& set, int level) {
  if (level < 0 || set.crownSprites.empty()) return {};
  return set.crownSprites[std::min(size_t(level), set.crownSprites.size() - 1)];
}

const CrownScrollAsset& CrownScrollAsset::Shared() {
  return *AppManager::GetAssetByName<CrownScrollAsset>(AssetTypeConfig::CrownScroll);
}
std::string CrownScrollAsset::SetOf(const std::string& seasonId) { return seasonId.substr(0, seasonId.find('_')); }
void CrownScrollAsset::InitAssets() const {
  const auto season = TournamentSeason::GetSeasonId().value_or("");
  if (const auto* set = LastNamed(crownSeasonAssets, SetOf(season)))
    bundleAsset = size_t(set - crownSeasonAssets.data());
  else if (season.empty())
    bundleAsset = 0;
}
const CrownSeasonBundle& CrownScrollAsset::Current() const {
  return crownSeasonAssets.at(bundleAsset).crownSeasonBundle;
}
const std::string& CrownScrollAsset::CurrentName() const { return crownSeasonAssets.at(bundleAsset).assetName; }

std::string CrownScrollAsset::GetCrownScrollItem(bool isSeasonScroll) const {
  if (isSeasonScroll) return progressCrownItems.at(0).progressCrownItem;
  const auto variant = VariableManager::Text(ABTestPredefinedVariable::AlternativeLeaderboardScreenID);
  const auto* item = LastNamed(progressCrownItems, variant.empty() ? "Default" : variant);
  return item ? item->progressCrownItem : "";
}
int CrownScrollAsset::GetCrownCount() const { return int(Current().crownSprites.size()); }
std::string CrownScrollAsset::GetCrownSpriteBylevel(int level) const { return CrownOf(Current(), level); }
std::string CrownScrollAsset::GetTopItem() const { return CrownOf(Current(), GetCrownCount()); }
std::string CrownScrollAsset::GetCrownTableImage() const { return Current().crownTablePanelImage; }
std::string CrownScrollAsset::GetCrownPopupImage() const { return Current().popupCrownImage; }
std::string CrownScrollAsset::GetCrownSeasonImage() const { return Current().seasonsInfoPanelImage; }
std::string CrownScrollAsset::GetSeasonAsset(CrownAssetType type) const {
  switch (type) {
    case CrownAssetType::Popup: return GetCrownPopupImage();
    case CrownAssetType::Table: return GetCrownTableImage();
    case CrownAssetType::SeasonIco: return GetCrownSeasonImage();
    case CrownAssetType::Crown: return GetTopItem();
  }
  return {};
}
std::string CrownScrollAsset::GetCrownSeasonImagebyId(const std::string& name) const {
  const auto* set = FindBy(crownSeasonAssets, &CrownSeasonAsset::assetName, name);
  return set ? set->crownSeasonBundle.seasonsInfoPanelImage : "";
}
std::string CrownScrollAsset::GetSeasonCrownSpriteBylevel(int level, const std::string& seasonId) const {
  const auto* set = LastNamed(crownSeasonAssets, SetOf(seasonId));
  return set ? CrownOf(set->crownSeasonBundle, level) : "";
}

// Shows one of the season's pictures.
class CrownIconAssetLoader : public Component {
 public:
  FIELDS(Component, crownAssetType)

 private:
  void FirstFrame() override {
    Owner().Get<Picture>()->art.name = CrownScrollAsset::Shared().GetSeasonAsset(crownAssetType);
  }
  CrownAssetType crownAssetType{};
};
REGISTER(CrownIconAssetLoader)
}
