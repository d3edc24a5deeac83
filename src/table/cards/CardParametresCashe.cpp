#include "table/cards/CardParametresCashe.hpp"

#include "app/AppManager.hpp"
#include "cloud/variables/Experiments.hpp"
#include "engine/theme.hpp"

namespace cribbage {
const CardStyleParametres& CardParametresCashe::CardStyleParametres() {
  static const auto& style = AppManager::GetAssetByName<GameAssetConfig>(AssetTypeConfig::GeneralGameAsset)
                                 ->GetCardFaceParametres(UITestVariableHolder::CardFrontID());
  return style;
}
std::string CardParametresCashe::FaceSprite(const std::string& card) {
  const std::string own = CardStyleParametres().cardStyleID + "-" + card;
  return engine::ArtFile(own).empty() ? card : own;
}
std::string CardParametresCashe::GetBeckSprite(GameMode gameMode) {
  std::string found;
  for (auto& back : CardStyleParametres().cardBackBase)
    if (back.gameMode == gameMode) found = back.cardSprite;
  return found;
}
}
