#include "tournaments/ui/RewardLeaderboardDialog.hpp"

#include "app/NotificationManager.hpp"
#include "app/SoundManager.hpp"
#include "app/utils/Extensions.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/random.hpp"
#include "engine/tween.hpp"
#include "store/ui/PurchaseSuccessDialog.hpp"
#include "tournaments/TournamentManager.hpp"
#include "tournaments/ui/CrownProgressBar.hpp"
#include "tournaments/ui/LeaderboardInfoDialog.hpp"
#include "tournaments/ui/LeaderboardTableDialog.hpp"
#include "tournaments/ui/LeaderboardTextHandler.hpp"
#include "tournaments/ui/UITournamentManager.hpp"
#include "ui/Overlays.hpp"
#include "ui/particles/EffectOrder.hpp"

namespace cribbage {
REGISTER(RewardLeaderboardDialog)
REGISTER(NoRewardLeaderboardDialog)
REGISTER(CrownRewardParticle)
using Texts = LeaderboardTextHandler;
using Manager = TournamentManager;
using Kind = RewardLeaderboardDialog::LeaderboardRewardType;

void CelebrateCoins(int coins, std::function<void()> done) {
  if (coins <= 0) return EventExtensions::SafeInvoke(done);
  PurchaseSuccessDialog::ShowCoins(coins, [done = std::move(done)](bool) { EventExtensions::SafeInvoke(done); });
}

RewardLeaderboardDialog* RewardLeaderboardDialog::Show(Kind type, std::function<void()> callback) {
  const auto view = TournamentPrefabContainer::GetPrefabPathByType(TournamentPopupType::Reward);
  auto* dialog = LoadView<RewardLeaderboardDialog>(AssetTypeConfig::Tournaments, view);
  dialog->completionHandler = std::move(callback);
  dialog->SetDialogData(type);
  if (!Manager::FTUEWasShown()) CelebrateFirstTournament(*dialog);
  return dialog;
}
void RewardLeaderboardDialog::FirstFrame() {
  SoundManager::PlaySound(Texts::SOUND_OPEN);
  collect->clicked = [this] { CollectRewardPress(); };
}

// The texts first: what is taken is no longer the player's to be told.
void RewardLeaderboardDialog::SetDialogData(Kind type) {
  activeType = type;
  if (type == Kind::Gift) return SetWelcomeGiftData();
  SetTournamentRewardData();
  Manager::GetTournamentReward();
}
void RewardLeaderboardDialog::SetWelcomeGiftData() {
  gift->SetActive(true);
  userPlacePanel->SetActive(false);
  topTitleText->text = Texts::GIFT_TITLE;
  descriptionText->text = Texts::GetWelcomeGiftDescription();
  Fill(Manager::EntryReward(), 0);
}
void RewardLeaderboardDialog::SetTournamentRewardData() {
  userPlaceText->text = Texts::GetUserPlace();
  topTitleText->text = Texts::REWARD_TITLE;
  descriptionText->text = Texts::GetRewardDescription();
  const auto* crowns = Manager::CrownsData();
  Fill(Manager::PlayerTournmanetReward(), crowns ? crowns->CrownPointsReward(Manager::PlayerTournamentPlace() - 1) : 0);
}
void RewardLeaderboardDialog::Fill(const std::string& coinText, int points) {
  coins = std::atoi(coinText.c_str()), crownPoints = points;
  coinItem->SetActive(coins > 0);
  rewardCountText->text = coinText;
  if (!crownItem) return;
  crownItem->SetActive(points > 0);
  crownItem->Find("TextAmount")->Get<Label>()->text = std::to_string(points);
}

void RewardLeaderboardDialog::CollectRewardPress() {
  collect->clicked = [] {};
  if (activeType == Kind::Reward) UITournamentManager::PlayerRecieveReward();
  if (crownPoints > 0) {
    if (auto* board = LeaderboardTableDialog::Main()) board->CoinsWon(coins);
    CreateParticle();
    PlayFabManager::ReloadInventory();
    CloseDialog();
    return Dismiss();
  }
  const auto busy = ActivityOverlay::Show();
  PlayFabManager::ReloadInventory([self = Ref(this), busy](auto*, auto&) {
    if (busy) busy->Dismiss();
    if (!self) return;
    self->CloseDialog();
    engine::Fade(self->Owner(), 0, .2);
    CelebrateCoins(self->coins, [self] {
      UITournamentManager::ShowHint();
      if (!self) return;
      self->Owner().SetActive(false);  // it has faded already
      self->Dismiss();
    });
  });
}
void RewardLeaderboardDialog::CreateParticle() {
  auto* board = LeaderboardTableDialog::Main();
  if (!board || crownParticlePrefab.name.empty()) return;
  auto& crowns = engine::Make<CrownRewardParticle>(crownParticlePrefab.name, board->Owner());
  crowns.Owner().SetPosition(coinContentRect->Bounds().Center());
  crowns.Owner().Add<BringParticleToFront>();
  crowns.EmitCrown(crownPoints);
}
void RewardLeaderboardDialog::CloseDialog() {
  LeaderboardTableDialog::SetDismissActive();
  NotificationManager::PostNotification(this, CloseRewardLeaderboardDialog, activeType);
}

void CrownRewardParticle::EmitCrown(int crownPoints) {
  crownParticle->Emit(Rng().Range(10, 16));
  auto& flight = *crownParticle->Owner().Get<ParticleMoveToPosition>();
  flight.speed = 5, flight.delay = 1;  // first they burst, then the peg draws them
  if (auto* peg = CrownProgressPoint::Where()) flight.SetTargetTransform(*peg);
  StartRoutine(Arrive(crownPoints));
}
engine::Routine CrownRewardParticle::Arrive(int crownPoints) {
  co_await engine::RealSeconds(timeToDestroy);
  CrownScrollBuilder::AddCrownRewardPoints(crownPoints);
  Owner().Destroy();
}

NoRewardLeaderboardDialog* NoRewardLeaderboardDialog::Show(std::function<void()> callback) {
  const auto view = TournamentPrefabContainer::GetPrefabPathByType(TournamentPopupType::NoReward);
  auto* dialog = LoadView<NoRewardLeaderboardDialog>(AssetTypeConfig::Tournaments, view);
  dialog->completionHandler = std::move(callback);
  dialog->userPlaceText->text = Texts::GetUserPlace();
  dialog->descriptionText->text = Texts::GetNoRewardDescription();
  Manager::GetTournamentReward();
  return dialog;
}
void NoRewardLeaderboardDialog::FirstFrame() {
  done->clicked = [this] { CloseDialog(); };
}
void NoRewardLeaderboardDialog::CloseDialog() {
  UITournamentManager::PlayerRecieveReward();
  SoundManager::PlaySound(Texts::SOUND_CLOSE);
  LeaderboardTableDialog::SetDismissActive();
  Dismiss();
}
}
