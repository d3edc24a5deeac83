#pragma once
#include "app/ItemTypes.hpp"
#include "app/NotificationName.hpp"
#include "core/rules/ICribPlayer.hpp"
#include "table/game/GameContainer.hpp"
#include "table/lobby/GameOverController.hpp"
#include "table/overlays/HUD.hpp"
#include "table/overlays/UserTurnIndicatorManager.hpp"

namespace cribbage {
// Drives a game against the computer: every move is applied to the board first and then shown on the table.
class GameController : public Component, public IGameContainerDelegate {
 public:
  GameBoard* Board() const { return board.get(); }
  GameContainer& Container() const { return *gameContainer; }
  void EnableMove() { gameContainer->SetUserInputEnabled(true); }
  void DisableMove() { gameContainer->SetUserInputEnabled(false); }
  void UpdateBoard(GameBoard& newBoard);
  void StartGame();
  engine::Routine StartAfterPromotion();
  void ContinueStartGameLogic();
  void LoadGame();
  engine::Routine HandleNextStage();
  void makeMove(const Ptr<Move>& move);
  void TriggerUndo();
  void TriggerMoveHint();
  void EnableMoveHintButton();
  void DisableMoveHintButton();

  void GameContainerMakeMove(const Ptr<Move>& move) override;
  void OnGameContainerReadyToApplyMoves() override {}
  void GameContainerRoundSummaryFinished(bool usedDoubler) override;
  void GameContainerExitGame() override;

 private:
  void Created() override;
  void FirstFrame() override { StartRoutine(Begin()); }
  void Frame() override;
  void Destroyed() override;
  bool OnlyWatches() const;  // the player can do nothing but wait
  engine::Routine Begin();
  void HideMenuWhileCounting();
  engine::Routine TeachFirstGame();
  void PlayComputersTurn();
  Ptr<Move> ComputersMove();
  void BeginPlayersTurn();
  void PreloadContextualVideoAds();

  // Power-ups.
  void WhenUsed(NotificationName posted, PowerupType type, std::function<void()> run);
  void EnableGoldenHand(bool force);
  void TriggerGoldenHand();
  void OfferGoldenHandForVideo();
  void EnableUndo();
  void IntroduceUndo();
  void TriggerDoubler();
  void DisablePowerups(bool goldenHandToo = true);
  engine::Routine BeginNewGame();
  engine::Routine Introduce(UnlockType item);
  engine::Routine IntroduceGoldenHand();
  engine::Routine PlayGoldenHandLesson();
  engine::Routine ShowMove(Ptr<Move> move);
  void ShowControls(bool show);
  void FinishRound();

  Ref<GameContainer> gameContainer;
  Ref<HUD> hud;
  Ref<UserTurnIndicatorManager> _userTurnIndicatorManager;
  GameMode gameModeType = GameMode::Classic;
  FIELDS(Component, gameContainer, hud, _userTurnIndicatorManager, gameModeType)
  Ptr<GameBoard> board;
  Ptr<ICribPlayer> computerPlayer;
  Ref<TimeLord> hurry;
  bool hasPreloaded = false, menuButtonWasActive = false;
};
}
