#include "app/AppController.hpp"
#include "app/AppManager.hpp"
#include "app/GameNotificationMove.hpp"
#include "app/Notifications.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "debug/BoardOverrides.hpp"
#include "debug/TabPanel.hpp"
#include "debug/TableCalls.hpp"
#include "opponents/AILevelSelector.hpp"
#include "progression/PowerupManager.hpp"
#include "progression/ui/GoldenHandTutorialDialog.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
namespace {
enum class GameResult { Win, WinSkunk, WinDoubleSkunk, Lose, LoseSkunk, LoseDoubleSkunk };
enum class Target { Hand, Play, Crib };

// A board that exists only while its observers hear of it.
Ptr<GameBoard> PassingBoard(GameMode mode, GameStage stage) {
  const auto board = GameBoard::BoardWithConfiguration(GameConfiguration(mode));
  board->UpdateStage(stage);
  return board;
}
void PostMove(GameMode mode, GameStage stage, Ptr<Move> move) {
  TableCalls::MustBeOffline();
  GameNotificationMove::PostNotification({}, PassingBoard(mode, stage), std::move(move), false);
}

// Move and stage of points that the player makes.
std::pair<Ptr<ScoredMove>, GameStage> ScoreIn(Target target) {
  if (target == Target::Play) return {New<CardMove>(), GameStage::PlayCards};
  const auto count = New<CountMove>();
  count->isCrib = target == Target::Crib;
  return {count, count->isCrib ? GameStage::CountCrib : GameStage::CountCards};
}
void SendPoints(GameMode mode, Target target, int points) {
  const auto [move, stage] = ScoreIn(target);
  move->points = points;
  PostMove(mode, stage, move);
}
void SendAction(GameMode mode, Target target, int points, ScoreAction action) {
  const auto [move, stage] = ScoreIn(target);
  move->Award(points, action, {});
  PostMove(mode, stage, move);
}
void SendMug(int seat, bool isCrib) {
  const auto mug = New<MugMove>(seat);
  mug->points = 5, mug->isCrib = isCrib;
  PostMove(GameMode::Muggins, GameStage::MugHand, mug);
}

// With all that the end of a game brings. The saved game survives it.
void SendEventGameOver(GameMode mode, GameResult result) {
  static constexpr std::array<std::array<int, 2>, 6> kScores{
      {{121, 119}, {121, 89}, {121, 59}, {100, 121}, {89, 121}, {59, 121}}};
  TableCalls::MustBeOffline();
  const Ptr<GameBoard> saved = AppManager::SavedGame();
  Guarded("fake end of a game", [&] {
    const auto board = GameBoard::BoardWithConfiguration(GameConfiguration(mode));
    const auto& scores = kScores.at(size_t(result));
    board->currentScores = {scores[0], scores[1]};
    const auto opponent = AILevelSelector::SharedInstance().GetPlayer(*board);
    board->computerPlayer = opponent;
    board->UpdateStage(GameStage::GameOver);
    board->EndGame();
    GameNotificationMove::PostNotification({}, board, {}, false);
    for (auto name : {Notifications::GameEnded, Notifications::GameEndedAchievement})
      NotificationManager::PostNotification({}, name, board);
  });
  if (saved) AppManager::SaveGame(saved.get());
}

using SendEvent = void (*)(GameMode);
// A row of the page each, with a key for every way to play.
const std::pair<const char*, SendEvent> kEvents[] = {
    {"SendEventWin", [](GameMode mode) { SendEventGameOver(mode, GameResult::Win); }},
    {"SendEventLoss", [](GameMode mode) { SendEventGameOver(mode, GameResult::Lose); }},
    {"SendEventPlayPoints", [](GameMode mode) { SendPoints(mode, Target::Play, 5); }},
    {"SendEventHandPoints", [](GameMode mode) { SendPoints(mode, Target::Hand, 5); }},
    {"SendEvent15", [](GameMode mode) { SendAction(mode, Target::Play, 2, ScoreAction::Fifteen); }},
    {"SendEventHand15", [](GameMode mode) { SendAction(mode, Target::Hand, 2, ScoreAction::Fifteen); }},
    {"SendEvent31", [](GameMode mode) { SendAction(mode, Target::Play, 2, ScoreAction::ThirtyOne); }},
    {"SendEventPair", [](GameMode mode) { SendAction(mode, Target::Play, 2, ScoreAction::Pair); }},
    {"SendEventHandPair", [](GameMode mode) { SendAction(mode, Target::Hand, 2, ScoreAction::Pair); }},
    {"SendEventTriple", [](GameMode mode) { SendAction(mode, Target::Play, 6, ScoreAction::Triple); }},
    {"SendEventStraight",
     [](GameMode mode) {
       SendAction(mode, Target::Play, 2, CountingUtilities::ScoreActionForSeriesCount(Rng().Range(3, 7)));
     }},
    {"SendEventGo", [](GameMode mode) { PostMove(mode, GameStage::PlayCards, New<GoMove>(1)); }},
};
const std::pair<const char*, void (*)()> kEventsOfOneMode[] = {
    {"SendEventCribPointsClassic", [] { SendPoints(GameMode::Classic, Target::Crib, 5); }},
    {"SendEventCribPointsMuggins", [] { SendPoints(GameMode::Muggins, Target::Crib, 5); }},
    {"SendEventMugPointsMuggins", [] { SendMug(0, false); }},
    {"SendEventMugCribPointsMuggins", [] { SendMug(0, true); }},
    {"SendEventMuggedPointsMuggins", [] { SendMug(1, false); }},
    {"SendEventMuggedCribPointsMuggins", [] { SendMug(1, true); }},
    {"SendEventWinClassicSkunk", [] { SendEventGameOver(GameMode::Classic, GameResult::WinSkunk); }},
    {"SendEventWinClassicDoubleSkunk", [] { SendEventGameOver(GameMode::Classic, GameResult::WinDoubleSkunk); }},
    {"SendEventLossClassicSkunk", [] { SendEventGameOver(GameMode::Classic, GameResult::LoseSkunk); }},
    {"SendEventLossClassicDoubleSkunk", [] { SendEventGameOver(GameMode::Classic, GameResult::LoseDoubleSkunk); }},
};

void SendPowerup(const char* name) {
  TableCalls::MustBeOffline();
  NotificationManager::PostNotification({}, Notifications::PowerupUsed, std::string(name));
}
}

// Fake events for whatever listens to the game, and scores as a tester wants them.
class DebugConsoleGameEventTab : public TabPanel {
 public:
  void SetBoardPointOverride();
  void Board_OverrideClassic() { Override(GameMode::Classic); }
  void Board_OverrideMuggins() { Override(GameMode::Muggins); }
  void Board_OverrideShotgun() { Override(GameMode::Shotgun); }
  void Board_OverridesClear();
  void SendEventPowerupUndo() { SendPowerup("Undo"); }
  void SendEventPowerupGoldenHand() { SendPowerup("GoldenHand"); }
  void SendEventPowerupPointDoubler() { SendPowerup("PointDoubler"); }
  void DropUndoCountToOne() { StartRoutine(DropToOne(PowerupType::Undo)); }
  void DropGoldenHandCountToOne() { StartRoutine(DropToOne(PowerupType::GoldenHand)); }
  void DropPointDoublerCountToOne() { StartRoutine(DropToOne(PowerupType::PointDoubler)); }
  void ResetGoldenHandTutorial() { GoldenHandTutorialDialog::SetHasShownTutorial(false); }
  void SetGameOver() { TableCalls::SetGameOver(); }
  void Forfeit() { TableCalls::Forfeit(); }

  Ref<DebugInputField> playerScoreInputField, opponentScoreInputField;
  using Tab = DebugConsoleGameEventTab;
  FIELDS(TabPanel, playerScoreInputField, opponentScoreInputField, &Tab::SetBoardPointOverride,
         &Tab::Board_OverrideClassic, &Tab::Board_OverrideMuggins, &Tab::Board_OverrideShotgun,
         &Tab::Board_OverridesClear, &Tab::SendEventPowerupUndo, &Tab::SendEventPowerupGoldenHand,
         &Tab::SendEventPowerupPointDoubler, &Tab::DropUndoCountToOne, &Tab::DropGoldenHandCountToOne,
         &Tab::DropPointDoublerCountToOne, &Tab::ResetGoldenHandTutorial, &Tab::SetGameOver, &Tab::Forfeit)

 private:
  void Created() override;
  void Enabled() override;
  void Override(GameMode mode);
  void ShowOverrides();
  engine::Routine DropToOne(PowerupType type);
};
REGISTER(DebugConsoleGameEventTab)

void DebugConsoleGameEventTab::Created() {
  TabPanel::Created();
  const auto bind = [this](const std::string& key, std::function<void()> send) {
    Owner().Find(key)->Get<Tap>()->clicked = [key, send = std::move(send)] { Guarded(key.c_str(), send); };
  };
  for (auto& [name, send] : kEvents)
    for (const auto mode : {GameMode::Classic, GameMode::Muggins, GameMode::Shotgun})
      bind(fmt::format("{}/{}", name, Name(mode)), [send = send, mode] { send(mode); });
  for (auto& [name, send] : kEventsOfOneMode) bind(name, send);
}
void DebugConsoleGameEventTab::Enabled() {
  ShowOverrides();
  const GameBoard* board = AppController::ActiveGame();
  if (!board) return;
  playerScoreInputField->SetText(std::to_string(board->GetCurrentScoreForPlayer(0)));
  opponentScoreInputField->SetText(std::to_string(board->GetCurrentScoreForPlayer(1)));
}

// What was read before a mistake counts.
void DebugConsoleGameEventTab::SetBoardPointOverride() {
  GameBoard& board = TableCalls::Game();
  const auto set = [&board](size_t seat, int score) {
    board.currentScores.at(seat) = std::clamp(score, 0, 121);
    board.previousScores.at(seat) = board.currentScores[seat] - 1;
    TableCalls::ShowScores();
  };
  set(0, playerScoreInputField->Number());
  set(1, opponentScoreInputField->Number());
}

void DebugConsoleGameEventTab::Override(GameMode mode) {
  BoardOverrides{.enabled = true, .p1 = 120, .p1p = 119, .p2 = 20, .p2p = 19}.SaveFor(mode);
  ShowOverrides();
}
void DebugConsoleGameEventTab::Board_OverridesClear() {
  for (const auto mode : {GameMode::Classic, GameMode::Muggins, GameMode::Shotgun}) BoardOverrides::Clear(mode);
  ShowOverrides();
}
void DebugConsoleGameEventTab::ShowOverrides() {
  for (const auto mode : {GameMode::Classic, GameMode::Muggins, GameMode::Shotgun}) {
    const auto* key = Owner().Find(fmt::format("Board_Override{}", Name(mode)));
    key->Get<Panel>()->surface = &engine::TheTheme().surfaces.at(BoardOverrides::IsOn(mode) ? "toollit" : "toolkey");
  }
}

engine::Routine DebugConsoleGameEventTab::DropToOne(PowerupType type) {
  struct Cover {
    ~Cover() {
      if (overlay) overlay->Dismiss();
    }
    Ref<ActivityOverlay> overlay = ActivityOverlay::Show();
  } const cover;
  while (PowerupManager::GetBalance(type) > 1) {
    const auto answer = std::make_shared<std::optional<std::string>>();
    PowerupManager::UsePowerup(type, [answer](const std::string& error) { *answer = error; });
    co_await engine::Until([answer] { return answer->has_value(); });
    if (!(*answer)->empty()) throw std::runtime_error(fmt::format("no {} was used: {}", Name(type), **answer));
  }
}
}
