#include "table/game/TablePieces.hpp"

#include "app/StorageManager.hpp"
#include "engine/world.hpp"
#include "table/cards/CardFactory.hpp"
#include "table/cards/CardParametresCashe.hpp"
#include "table/cards/GameSceneCheme.hpp"
#include "table/game/GameContainer.hpp"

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

// The player waits while the state plays; a turn that ended meanwhile stays ended.
class PreventPlayerMovesWhileActive : public engine::StateBehaviour {
  Ref<GameContainer> held;
  void Entered(Machine&) override {
    auto* table = engine::TheWorld().FindFirst<GameContainer>();
    if (!table || !table->UserInputEnabled()) return;
    held = table;
    table->SetUserInputEnabled(false);
  }
  void Left(Machine&) override {
    if (auto table = std::exchange(held, {}); table && !table->IsApplyingMove()) table->SetUserInputEnabled(true);
  }
};
REGISTER(PreventPlayerMovesWhileActive)
}
