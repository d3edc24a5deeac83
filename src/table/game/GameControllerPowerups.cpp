#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/logs/LogicLog.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "opponents/AILevelSelector.hpp"
#include "progression/LevelManager.hpp"
#include "progression/PowerupManager.hpp"
#include "progression/UnlockManager.hpp"
#include "progression/ui/GoldenHandTutorialDialog.hpp"
#include "progression/ui/GoldenHandUnlockedDialog.hpp"
#include "progression/ui/GoldenHandVideoAdDialog.hpp"
#include "progression/ui/UnlockDialog.hpp"
#include "table/game/GameController.hpp"
#include "table/overlays/GoldenHandIntroDialog.hpp"
#include "table/tutorial/PowerupFtueDialog.hpp"
#include "ui/WaitForDialogResult.hpp"

// The power-ups of a game against the computer: when they are offered, what they do, and their first time.
namespace cribbage {
void GameController::WhenUsed(NotificationName posted, PowerupType type, std::function<void()> run) {
  NotificationManager::RemoveObserver(this, posted);
  NotificationManager::AddObserver(this, posted, [type, run = std::move(run)](const Notification& notification) {
    if (auto* used = notification.Data<PowerupType>(); used && *used == type) run();
  });
}
void GameController::DisablePowerups(bool goldenHandToo) {
  if (goldenHandToo) hud->ShowGoldenHand(false);
  hud->ShowUndo(false);
  NotificationManager::RemoveObserver(this, Notifications::PowerupActivated);
  DisableMoveHintButton();
}
static void TellUsed(PowerupType type) {
  NotificationManager::PostNotification({}, Notifications::PowerupUsed, std::string(Name(type)));
}

void GameController::EnableGoldenHand(bool force) {
  const bool isOffered = !AppController::IsActiveGameFirst() && PowerupManager::IsUnlocked(PowerupType::GoldenHand);
  if (!force && !isOffered) return;
  hud->ShowGoldenHand(true);
  if (board->BestPossibleHandCount() <= 5) hud->CallForGoldenHand();
  WhenUsed(Notifications::PowerupActivated, PowerupType::GoldenHand, [this] { TriggerGoldenHand(); });
}
void GameController::TriggerGoldenHand() {
  TellUsed(PowerupType::GoldenHand);
  const int before = CountingUtilities::BestOfFourCount(*board->GetHand(board->currentPlayer), board->topCard);
  if (board->stage == GameStage::Discard)
    makeMove(board->GetGoldenHandDeal());
  else
    makeMove(board->GetGoldenHandPlay());
  const int now = CountingUtilities::BestOfFourCount(*board->GetHand(board->MyPlayerId()), board->topCard);
  AnalyticsManager::Log_GoldenHand_Used(now, before);
}
void GameController::OfferGoldenHandForVideo() {
  if (!VariableManager::GetVariable(ABTestPredefinedVariable::GoldenGandOfferEnabled, true)) return;
  const auto answer = [self = Ref<GameController>(this)](bool watched) {
    if (self && watched) self->TriggerGoldenHand();
  };
  GoldenHandVideoAdDialog::Show(CountingUtilities::BestOfFourCount(*board->GetHand(board->currentPlayer)), answer);
}

void GameController::EnableUndo() {
  if (!PowerupManager::IsUnlocked(PowerupType::Undo)) return;
  hud->ShowUndo(true);
  WhenUsed(Notifications::PowerupActivated, PowerupType::Undo, [this] { TriggerUndo(); });
  if (board->ShowUndoFTUE()) IntroduceUndo();
}
void GameController::IntroduceUndo() {
  const auto use = [self = Ref<GameController>(this)](PowerupFtueDialog& dialog) {
    dialog.DismissWhenUsed();
    if (self) self->hud->ForceActivateUndo();
  };
  PowerupFtueDialog::Show(PowerupType::Undo, use, [game = board](auto&) { game->showUndoFTUE = false; });
}
void GameController::TriggerUndo() {
  board->showUndoFTUE = false;
  AnalyticsManager::Log_Powerup_Used(PowerupType::Undo);
  TellUsed(PowerupType::Undo);
  gameContainer->ClearHint();
  makeMove(board->GetUndoMove());
}
void GameController::TriggerDoubler() {
  board->showPointDoublerFTUE = false;
  AnalyticsManager::Log_Powerup_Used(PowerupType::PointDoubler);
  TellUsed(PowerupType::PointDoubler);
  makeMove(board->GetDoubleMove());
}

void GameController::EnableMoveHintButton() {
  hud->ShowMoveHint(true);
  WhenUsed(Notifications::MoveHintActivated, PowerupType::MoveHint, [this] { TriggerMoveHint(); });
}
void GameController::DisableMoveHintButton() {
  hud->ShowMoveHint(false);
  NotificationManager::RemoveObserver(this, Notifications::MoveHintActivated);
}
static Ptr<Move> BestMove(GameBoard& board) {
  Ptr<Move> move;
  Guarded("move hint", [&] {
    move = AILevelSelector::SharedInstance().GetPlayerWithMaxAILevel(GameMode::Classic)->GetBestMove(board);
  });
  return move ? move : AILevelSelector::GetBestMove(board);
}
void GameController::TriggerMoveHint() {
  const auto move = BestMove(*board);
  if (!move) return;
  GamePlayLogCommand::Instance().AddLog(fmt::format("Move Type {}", Name(move->type)));
  CardCollection best;
  if (const auto* discard = dynamic_cast<DiscardMove*>(move.get()))
    best.Add(discard->firstCard), best.Add(discard->secondCard);
  if (move->type == MoveType::CardPlay) best.Add(Cast<CardMove>(move)->card);
  gameContainer->EmptyDiscardSlots();  // only cards in the hand can shine
  int lifted = 0;
  for (auto& card : gameContainer->PlayerhandController().Cards()) {
    if (!best.Contains(*card->Card())) continue;
    card->HilightForHint();
    card->StartAnimationMoveUpAndGlint(lifted++);
  }
  DisableMoveHintButton();
}

void GameController::ShowControls(bool show) {
  hud->ShowMenuButton(show);
  hud->ShowOptionalHud(show);
}
// What has just become available is introduced first.
engine::Routine GameController::BeginNewGame() {
  LogInfo("[GameController] Standart Game Start");
  const auto* item = UnlockManager::ItemReadyToUnlock(LevelManager::level());
  const auto type = item ? item->ID : UnlockType::None;
  if (type == UnlockType::Undo || type == UnlockType::PointDoubler)
    co_await Introduce(type);
  else if (type == UnlockType::GoldenHand && board->configuration.gameMode != GameMode::Shotgun)
    co_await IntroduceGoldenHand();
  else
    StartGame();
}
engine::Routine GameController::Introduce(UnlockType item) {
  ShowControls(false);
  const WaitForDialogResult seen;
  UnlockDialog::Show(item, [seen] { seen.Complete(); });
  co_await engine::Until([seen] { return seen.IsComplete(); });
  StartGame();
  (item == UnlockType::Undo ? board->showUndoFTUE : board->showPointDoublerFTUE) = true;
  ShowControls(true);
}

engine::Routine GameController::IntroduceGoldenHand() {
  ShowControls(false);
  const WaitForDialogResult seen, understood;
  GoldenHandUnlockedDialog::Show([seen] { seen.Complete(); });
  co_await engine::Until([seen] { return seen.IsComplete(); });
  GoldenHandTutorialDialog::Show([understood] { understood.Complete(); });
  co_await engine::Until([understood] { return understood.IsComplete(); });
  if (PowerupManager::GetBalance(PowerupType::GoldenHand) == AppController::StartingGoldenHandBalance)
    co_await PlayGoldenHandLesson();
  else
    StartGame();
  ShowControls(true);
}
engine::Routine GameController::ShowMove(Ptr<Move> move) {
  auto shown = std::make_shared<bool>(false);
  board->ApplyMove(move);
  gameContainer->ApplyMove(
      move, [shown](auto&) { *shown = true; }, true);
  co_await engine::Until([shown] { return *shown; });
}
// A poor hand is dealt on purpose; the best one there is takes its place.
engine::Routine GameController::PlayGoldenHandLesson() {
  const auto deal = board->GetGoldenHandFirstDeal();
  LoadGame();
  co_await ShowMove(deal);
  co_await ShowMove(AILevelSelector::GetBestMove(*board));
  gameContainer->SetUserInputEnabled(true);
  gameContainer->ShowDiscardDialog();
  hud->ShowOptionalHud(true);
  hud->ShowGoldenHand(true);
  auto used = std::make_shared<bool>(false);
  const WaitForDialogResult closed;
  WhenUsed(Notifications::PowerupActivated, PowerupType::GoldenHand, [used] { *used = true; });
  GoldenHandIntroDialog::Show(*hud->GoldenHandButton(), [closed] { closed.Complete(); });
  co_await engine::Until([closed, used] { return closed.IsComplete() && *used; });
  co_await ShowMove(board->GetGoldenHandDeal());
  board->SaveGame();
  StartRoutine(HandleNextStage());
}
}
