#pragma once
#include "multiplayer/ConnectionManager.hpp"
#include "table/online/GameProcessController.hpp"
#include "table/online/MultiplayerGreetingMenu.hpp"
#include "table/online/MultiplayerMoveTimerController.hpp"

namespace cribbage {
// The online game's scene: it stands where GameController stands against the computer, and hears the peer.
class MultiplayerBehaviour : public Component, public IGameContainerDelegate {
 public:
  GameProcessController* Process() const { return gameProcess.get(); }  // null before the game
  GameContainer& Table() const { return *gameContainer; }
  void OnStartButtonCallbackHandler();
  void OnGameModeMenuChangeHandler(MultiplayerGameMode mode);
  void OnGameSummaryScreenReached();
  void SendGameStateAfterReconnect();

  void GameContainerMakeMove(const Ptr<Move>& move) override;
  void OnGameContainerReadyToApplyMoves() override;
  void GameContainerRoundSummaryFinished(bool usedDoubler) override;
  void GameContainerExitGame() override;

 private:
  void Created() override;
  void Destroyed() override;
  void OnEvent(int code, const services::RelayValue& data);
  void StartMultiplayerGame(MultiplayerGameMode mode);

  Ref<Object> table;
  Ref<GameContainer> gameContainer;
  Ref<MultiplayerGreetingMenu> greetingMenu;
  GameMode gameModeType = GameMode::Classic;  // whose cards are played with
  FIELDS(Component, table, gameContainer, greetingMenu, gameModeType)
  std::unique_ptr<GameProcessController> gameProcess;
};
}
