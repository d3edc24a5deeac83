#pragma once
#include "app/assets/Asset.hpp"
#include "base/archive.hpp"

namespace cribbage {
ENUMERATION(CrownAssetType, Popup, Table, SeasonIco, Crown)

struct CrownSeasonBundle {
  std::vector<std::string> crownSprites;  // the lowest crown first
  std::string crownTablePanelImage, popupCrownImage, seasonsInfoPanelImage;
  void Fields(Archive& a);
};
struct CrownSeasonAsset {
  std::string assetName;
  CrownSeasonBundle crownSeasonBundle;
  void Fields(Archive& a);
};
struct CrownItemAsset {
  std::string assetName, progressCrownItem;
  void Fields(Archive& a);
};

// The pictures of the crowns, season by season, and the views that show them. An empty name is none.
class CrownScrollAsset : public Asset {
 public:
  static const CrownScrollAsset& Shared();
  void InitAssets() const;  // chooses the active season's set
  int GetCrownCount() const;
  std::string GetCrownSpriteBylevel(int level) const;  // beyond the end the last one
  std::string GetTopItem() const;
  std::string GetCrownTableImage() const;
  std::string GetCrownPopupImage() const;
  std::string GetCrownSeasonImage() const;
  std::string GetSeasonAsset(CrownAssetType type) const;
  std::string GetCrownSeasonImagebyId(const std::string& name) const;
  std::string GetSeasonCrownSpriteBylevel(int level, const std::string& seasonId) const;
  std::string GetCrownScrollItem(bool isSeasonScroll) const;  // a view
  const std::string& GetSeasonItem() const { return seasonItem; }
  const std::string& CurrentName() const;                 // "winter"
  static std::string SetOf(const std::string& seasonId);  // the same of "winter_2026"

  std::string seasonItem;
  std::vector<CrownItemAsset> progressCrownItems;
  std::vector<CrownSeasonAsset> crownSeasonAssets;
  void Fields(Archive& a);

 private:
  const CrownSeasonBundle& Current() const;
};
}
