#include "table/game/TablePieces.hpp"

#include "app/StorageManager.hpp"
#include "table/cards/CardFactory.hpp"
#include "table/cards/CardParametresCashe.hpp"
#include "table/cards/GameSceneCheme.hpp"

namespace cribbage {
REGISTER(GameIntroController)
REGISTER(GameDeckImageHolder)
REGISTER(CribPlaceController)

void GameIntroController::FirstFrame() {
  Owner().Get<Machine>()->Set("SkipFTUE", StorageManager::LocalFlag(FirstTimeFlag));
}
void GameDeckImageHolder::FirstFrame() {
  const auto& back = CardFactory::DefaultCardBack();
  Owner().Get<CardPicture>()->back = back.empty() ? CardParametresCashe::DeckSprite() : back;
}
void CribPlaceController::Created() {
  Owner().place.pos.x = GameSceneCheme::Get().GetPowerUpSchemeData().cribPositionX;
}
}
