#include "tournaments/ui/CrownScrollAsset.hpp"

// FIXME: no crowns yet.
namespace cribbage {
const CrownScrollAsset& CrownScrollAsset::Shared() {
  static const CrownScrollAsset asset;
  return asset;
}
void CrownScrollAsset::InitAssets() const {}
int CrownScrollAsset::GetCrownCount() const { return 0; }
std::string CrownScrollAsset::GetCrownSpriteBylevel(int) const { return {}; }
std::string CrownScrollAsset::GetTopItem() const { return "crown-winter-15"; }
std::string CrownScrollAsset::GetCrownTableImage() const { return {}; }
std::string CrownScrollAsset::GetCrownPopupImage() const { return {}; }
std::string CrownScrollAsset::GetCrownSeasonImage() const { return {}; }
std::string CrownScrollAsset::GetSeasonAsset(CrownAssetType) const { return {}; }
std::string CrownScrollAsset::GetCrownSeasonImagebyId(const std::string&) const { return {}; }
std::string CrownScrollAsset::GetSeasonCrownSpriteBylevel(int, const std::string&) const { return {}; }
std::string CrownScrollAsset::GetCrownScrollItem(bool) const { return {}; }
std::string CrownScrollAsset::GetSeasonItem() const { return {}; }
void CrownScrollAsset::Fields(Archive&) {}
}
