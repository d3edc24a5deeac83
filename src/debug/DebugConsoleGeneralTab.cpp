#include "debug/DebugConsoleGeneralTab.hpp"

#include "ads/AdManager.hpp"
#include "app/AppController.hpp"
#include "app/AppSettings.hpp"
#include "app/LocalUserSettings.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/auth/Commands.hpp"
#include "core/rules/GameBoard.hpp"
#include "debug/DebugNoAdsResetter.hpp"
#include "debug/TableCalls.hpp"
#include "engine/preferences.hpp"
#include "engine/world.hpp"
#include "goals/ui/ChallengesDialog.hpp"
#include "opponents/ZentoSkillHelper.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/LevelManager.hpp"
#include "progression/PowerupManager.hpp"
#include "progression/social/FacebookManager.hpp"
#include "services/browser.hpp"
#include "services/device.hpp"
#include "table/lobby/ReviewManager.hpp"
#include "ui/ConfirmDialog.hpp"
#include "ui/ErrorCanvas.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
REGISTER(DebugConsoleGeneralTab)

void DebugConsoleGeneralTab::FirstFrame() {
  SetText();
  iosVersion->text = services::TheDevice().facts.operatingSystem;
}
void DebugConsoleGeneralTab::Frame() {
  laterCountLabel->text = fmt::format("Later count: {}", ReviewManager::DeclinedCount());
  statusLabel->text = ReviewManager::hasReviewed()            ? "Status: Reviewed"
                      : ReviewManager::DeclineCountExceeded() ? "Status: later count exceeded"
                                                              : "Status: ready to display";
}

static std::string TextOf(const SkillRating& rating) {
  return fmt::format("{:.2f} ± {:.2f}", rating.mean, rating.standardDeviation);
}
void DebugConsoleGeneralTab::SetText() {
  const auto balance = [](PowerupType type) { return std::to_string(PowerupManager::GetBalance(type)); };
  xpCurrentText->text = fmt::format("{}/{}", LevelManager::awardedXP(), LevelManager::xpThreshold());
  goldenhandText->text = balance(PowerupType::GoldenHand);
  undoText->text = balance(PowerupType::Undo);
  pointdoublerText->text = balance(PowerupType::PointDoubler);
  playerSkillLabel->text = TextOf(ZentoSkillHelper::GetPlayerRating());
  aiNameLabel->text = aiSkillLabel->text = "";
  const auto* board = AppController::ActiveGame();
  if (!board) return;
  for (auto& player : board->configuration.players)
    if (player.playerId != board->MyPlayerId() && player.type != PlayerType::User)
      aiNameLabel->text = std::string(Name(player.type));
  if (const auto rating = ZentoSkillHelper::GetAIRating(board)) aiSkillLabel->text = TextOf(*rating);
}

// The next start asks the title that was used last.
static void Quit() {
  engine::Preferences::Save();
  engine::TheWorld().isOver = true;
}
static void SwitchToTitle(const std::string& titleId) {
  const auto& last = LocalUserSettings::lastPlayFabTitleId;
  if (last.Get() == titleId) {
    ErrorCanvas::Show(fmt::format("You are already running title {}", titleId));
    return;
  }
  last.Set(titleId);
  Quit();
}
void DebugConsoleGeneralTab::SwitchToDevTitle() { SwitchToTitle(AppSettings::Text("backendTitleDev")); }
void DebugConsoleGeneralTab::SwitchToProdTitle() { SwitchToTitle(AppSettings::Text("backendTitleLive")); }
void DebugConsoleGeneralTab::RestartGame() { Quit(); }
void DebugConsoleGeneralTab::GoToUserPage() {
  services::OpenAddress(fmt::format("{}/en-us/r/t/{}/players/{}/overview", AppSettings::Text("backendPortal"),
                                    LocalUserSettings::lastPlayFabTitleId.Get().value_or(""),
                                    PlayFabManager::PlayFabId()));
}

void DebugConsoleGeneralTab::ShowChallengeFTUE() {
  ChallengesDialog::ShowFTUE(ChallengesSource::MainMenu, {});
  CloseConsole();
}
void DebugConsoleGeneralTab::ShowInterstitial() {
  LogInfo("Showing");
  AdManager::ShowInterstitialAd([](auto...) { LogInfo("Shown"); }, InterstitialPlacements::All, false);
}
void DebugConsoleGeneralTab::ShowBanner() {
  AdManager::DestroyBanner();
  AdManager::InvokeBanner();
}
void DebugConsoleGeneralTab::ShowReviewMe() {
  LogInfo("Showing review");
  ReviewManager::ShowReview({});
  CloseConsole();
}
void DebugConsoleGeneralTab::ResetLaterCount() { ReviewManager::SetDeclinedCount(0); }
void DebugConsoleGeneralTab::ResetReviews() { ReviewManager::Reset(); }

void DebugConsoleGeneralTab::AddCoins() { PlayFabManager::LogCoinReward("Debug", 1000); }
void DebugConsoleGeneralTab::AddCoins1kk() { PlayFabManager::LogCoinReward("Debug", 1000000); }
void DebugConsoleGeneralTab::AddXP() { LevelManager::AddExperience(1000); }
void DebugConsoleGeneralTab::AddXPOverFlow() {
  LevelManager::SetZeroExperience();
  LevelManager::AddExperience(1000000);
}
void DebugConsoleGeneralTab::UnlockCurrentLeague() { LeagueManager::DebugUnlockCurrentLeague(); }

void DebugConsoleGeneralTab::Forfeit() { TableCalls::Forfeit(); }
void DebugConsoleGeneralTab::SetGameOver() { TableCalls::SetGameOver(); }
void DebugConsoleGeneralTab::SetPlayers110Points() {
  GameBoard& board = TableCalls::Game();
  LogInfo("Setup player 110 points");
  for (size_t seat = 0; seat < board.currentScores.size(); ++seat) {
    board.currentScores[seat] = 110;
    board.previousScores[seat] = std::min(board.previousScores[seat], 110);
  }
  TableCalls::ShowScores();
}

void DebugConsoleGeneralTab::DeleteLocalData() {
  ConfirmDialog::Show([](bool confirmed) {
    if (confirmed) AppController::ResetApplication(/*keepsTitle=*/true);
  });
}
void DebugConsoleGeneralTab::ResetNoAdsPurchase() { DebugNoAdsResetter::AskAndResetApplication(); }

static engine::Task<> UnlinkAccount() {
  const auto overlay = ActivityOverlay::Show();
  const auto hasDone = [overlay](const BackendAnswer<EmptyResult>& answer, const char* success, const char* failure) {
    answer.result ? LogInfo("Successfully unlinked {}!", success)
                  : LogError("Error unlinking {} id: {}", failure, answer.error.ErrorMessage);
    if (!answer.result && overlay) overlay->Dismiss();
    return bool(answer.result);
  };
  if (!hasDone(co_await UnlinkCommand::CustomID(), "id", "custom")) co_return;
  if (FacebookManager::IsSignedIn() && !hasDone(co_await UnlinkCommand::Facebook(), "facebook", "facebook")) co_return;
  Quit();
}
void DebugConsoleGeneralTab::DeletePlayfabAccount() {
  ConfirmDialog::Show([](bool confirmed) {
    if (confirmed) UnlinkAccount().Forget();
  });
}
}
