#pragma once
#include "app/assets/Asset.hpp"
#include "base/archive.hpp"

namespace cribbage {
ENUMERATION(CrownAssetType, Popup, Table, SeasonIco, Crown)

// The pictures of the crowns, season by season. An empty name is none.
class CrownScrollAsset : public Asset {
 public:
  static const CrownScrollAsset& Shared();
  void InitAssets() const;  // chooses the season's set
  int GetCrownCount() const;
  std::string GetCrownSpriteBylevel(int level) const;
  std::string GetTopItem() const;
  std::string GetCrownTableImage() const;
  std::string GetCrownPopupImage() const;
  std::string GetCrownSeasonImage() const;
  std::string GetSeasonAsset(CrownAssetType type) const;
  std::string GetCrownSeasonImagebyId(const std::string& name) const;
  std::string GetSeasonCrownSpriteBylevel(int level, const std::string& seasonId) const;
  std::string GetCrownScrollItem(bool isSeasonScroll) const;  // views
  std::string GetSeasonItem() const;
  void Fields(Archive& a);
};
}
