#pragma once
#include <map>

#include "app/assets/Asset.hpp"
#include "base/archive.hpp"

namespace cribbage {
ENUMERATION(CrossPromoLinkType, DefaultLink, FreeStore, ActiveDays, InactiveDays, GamesLost)

// When another game is promoted, and where each place leads. The cloud decides.
class AbTestCrossPromo {
 public:
  int CrossPromoPopupInactiveDays = -1;  // days of absence; -1: never
  // Days of play, and games lost, before the first time, the second and so on; the last one repeats. Empty: never.
  std::vector<int> CrossPromoPopupActiveDays, CrossPromoPopupLossesFreq;
  bool CrossPromoShowInFreeStore = false;
  std::string DisplayPackageId;
  std::map<CrossPromoLinkType, std::string> links;
  void Initialize();

 private:
  void ReadAll(const std::string& json);
  void ReadSingleVariables();
};

// The views of one promoted game.
struct CrossPromoData {
  std::string crossPromoId, screenCrossPromoView, freestoreCrossPromoView;
  void Fields(Archive& a);
};
struct CrossPromoDataAssetHolder : Asset {
  std::vector<CrossPromoData> crossPromoData;
  const CrossPromoData* GetActualCrossPromoData(const std::string& id) const;
  void Fields(Archive& a);
};
}
