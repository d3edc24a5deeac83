#include "tournaments/ui/UITournamentManager.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/AppManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/PlayerRecord.hpp"
#include "app/logs/LogicLog.hpp"
#include "app/utils/Extensions.hpp"
#include "backend/AccountSetting.hpp"
#include "core/rules/GameBoard.hpp"
#include "offers/TimedSpecialOfferDialog.hpp"
#include "progression/LeagueManager.hpp"
#include "tournaments/TournamentManager.hpp"
#include "tournaments/TournamentOfferActivator.hpp"
#include "tournaments/ui/LeaderBoardPopper.hpp"
#include "tournaments/ui/LeaderboardInfoDialog.hpp"
#include "tournaments/ui/LeaderboardTableDialog.hpp"
#include "tournaments/ui/RewardLeaderboardDialog.hpp"
#include "ui/GameInProgressDialog.hpp"
#include "ui/Unasked.hpp"

namespace cribbage {
using Screens = UITournamentManager;
using Manager = TournamentManager;
using Seen = EnumTournamentState;

constexpr AccountSetting kHintOne{Screens::TUTORIAL_HINT_KEY_1}, kHintTwo{Screens::TUTORIAL_HINT_KEY_2},
    kHowToPlay{Screens::HOWTOPLAY_KEY};
static PlayerRecord<int> welcomeGift{Screens::GIFT_REWARD_KEY};

bool Screens::TurnamentEnabled() { return Manager::TournamentData() != nullptr; }
Seen Screens::TournamentState() {
  const auto* data = Manager::TournamentData();
  return data ? data->State() : Seen::isNew;
}
bool Screens::IsTurnamentStateInnactive() {
  return TournamentState() >= Seen::locked && !Manager::IsJoinedToTournament();
}
bool Screens::TournamentLockAndNotJoined() {
  return TournamentState() == Seen::locked && !Manager::IsJoinedToTournament();
}
bool Screens::ShowTournamentIntro() {
  return Manager::ShowTournamentIntro() && TournamentState() == Seen::activate && !Manager::IsJoinedToTournament();
}

bool Screens::IsGiftPopupShown() { return *welcomeGift == 1; }
void Screens::SetIsGiftPopupShown(bool value) { welcomeGift.Set(value); }
bool Screens::IsHowToPlayShownState() { return kHowToPlay.Get() == 1; }
void Screens::SetIsHowToPlayShownState(bool value) { kHowToPlay.Set(value); }
bool Screens::IsTutorialHintOneShown() { return kHintOne.Get() == 1; }
bool Screens::IsTutorialHintTwoShown() { return kHintTwo.Get() == 1; }
void Screens::HintOneShown() { kHintOne.Set(1); }
void Screens::HintTwoShown() { kHintTwo.Set(1); }
bool Screens::IsTutorialShown() { return Manager::FTUEWasShown(); }
void Screens::TutorialFinish() { Manager::PassFTUE(); }

static void StartClassicGame() {
  auto configuration = GameConfiguration::DefaultForGameType(GameMode::Classic);
  configuration.difficulty = LeagueManager::CurrentDifficulty();
  configuration.SaveDefaults();
  const auto board = GameBoard::BoardWithConfiguration(configuration);
  AnalyticsManager::Log_CreatedGame(*board);
  AppController::StartGame(board);
}
void Screens::Play(const Done& leaving) {
  const auto leave = [leaving](void (*play)()) {
    PopupManager::ClearPopupQueue();
    EventExtensions::SafeInvoke(leaving);
    play();
  };
  const auto saved = AppManager::InProgressSavedGameMode();
  if (saved == GameMode::Classic) return leave(AppController::ResumeSavedGame);
  if (saved == GameMode::None) return leave(StartClassicGame);
  GameInProgressDialog::Show([leave](GameInProgressDialog::Result answer) {
    if (answer == GameInProgressDialog::Result::Start) leave(StartClassicGame);
  });
}

void Screens::PlayerRecieveReward() { NotificationManager::PostNotification(PLAYER_RECIEVE_REWARD); }
void Screens::ShowHint(const Done& callback) {
  const auto isDue = [] { return Manager::IsJoinedToTournament() && !IsTutorialHintTwoShown(); };
  if (isDue()) PopupManager::ShowHint([=] { return isDue() ? LeaderboardPopperController::CreateHint(1) : nullptr; });
  if (callback) callback();
}
void Screens::TutorialShow(const Done& callback) {
  if (IsTutorialShown()) return ShowHint();
  HTPLeaderbordDialog::Show(callback, false);
}

using Info = LeaderboardInfoDialog::LeaderboardInfoType;
PresentableCanvas* Screens::PopperButtonPress(const Done& callback) {
  if (Manager::IsInFinishedTournament()) {
    SetIsGiftPopupShown(false);
    return LeaderboardTableDialog::Show(callback, false);
  }
  if (TournamentState() == Seen::announce) return LeaderboardInfoDialog::Show(Info::Announce, callback);
  if (Manager::IsJoinedToTournament()) return LeaderboardTableDialog::Show(callback, true);
  if (TournamentState() == Seen::activate) return LeaderboardInfoDialog::Show(Info::Condition, callback);
  if (callback) callback();
  return nullptr;
}

// His whole score comes from the game that has brought him in.
static bool IsGiftDue() {
  return Manager::TournamentIsActivated() && Manager::IsJoinedToTournament() &&
         Manager::PlayerScoreInTournmanet() == Manager::LastAddedScoreInTournmanet() && !Screens::IsGiftPopupShown();
}
Ptr<TournamentPopupManager> TournamentPopupManager::PopperButtonPress() {
  isPopperPress = true;
  return this;
}
void TournamentPopupManager::Initialize(IUIPopupManager& manager) {
  isMainPriority = IsGiftDue();
  if (isMainPriority) unasked.reset();  // after the next game it can't be told any more
  if (Screens::TurnamentEnabled()) manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> TournamentPopupManager::ShowPopup() {
  const WaitForDialogResult closed;
  const auto done = [closed] { closed.Complete(); };
  auto* opened = isPopperPress ? Screens::PopperButtonPress(done) : OpenWhatIsDue(done);
  popupDialog = opened;
  if (opened) closed.Watch(*opened);
  return closed;
}
void TournamentPopupManager::ClosePopup() {
  if (auto* dialog = dynamic_cast<IPopupDialog*>(popupDialog.Get())) dialog->CloseDialog();
}

PresentableCanvas* TournamentPopupManager::OpenWhatIsDue(const Screens::Done& done) {
  const auto nothing = [&] {
    done();
    return nullptr;
  };
  if (!Screens::TurnamentEnabled()) return nothing();
  const auto say = [](const char* what, bool is) {
    TournamentLogCommand::Instance().AddLog(fmt::format("{}{}", what, is ? "True" : "False"));
  };
  say("Can Show Tournament Reward = ", Manager::IsInFinishedTournament());
  say("Can be Show Gift = ", Manager::TournamentIsActivated() && Manager::IsJoinedToTournament());
  say("Can be Show Info Dialog  = ", Screens::ShowTournamentIntro());
  if (Manager::IsInFinishedTournament()) {
    Screens::SetIsGiftPopupShown(false);
    return LeaderboardTableDialog::Show(done, false);
  }
  if (IsGiftDue()) {
    Screens::SetIsGiftPopupShown(true);
    return RewardLeaderboardDialog::Show(RewardLeaderboardDialog::LeaderboardRewardType::Gift, done);
  }
  if (!Screens::ShowTournamentIntro()) return nothing();
  auto& pack = TournamentOfferActivator::Instance();
  if (!pack.IsTournamentOfferActive() || !Unasked::MayOpen(Purpose::Sale))
    return LeaderboardInfoDialog::Show(Info::Intro, done);
  Unasked::HasOpened(Purpose::Sale);
  const Ptr<TournamentPopupManager> self = this;
  TimedSpecialOfferDialog::Show("TournamentOnBoarding", pack.ActiveOfferContent, [self, done] {
    if (!LeaderboardPopperController::IsInLobby()) return done();  // a game has begun
    self->popupDialog = LeaderboardInfoDialog::Show(Info::Intro, done);
  });
  return popupDialog.Get();
}
}
