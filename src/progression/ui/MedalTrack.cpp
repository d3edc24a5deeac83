#include "progression/ui/MedalTrack.hpp"

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/SoundManager.hpp"
#include "app/StartArguments.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/DifficultyAssetABTestController.hpp"
#include "engine/tween.hpp"
#include "progression/LeagueManager.hpp"

namespace cribbage {
REGISTER(MedalTrackLeague)
REGISTER(MedalTrackPositionControl)
REGISTER(MedalTrackMedalCount)
REGISTER(MedalTrackControl)
REGISTER(MedalTrackDialog)
SCREEN(medals, "the way to the next league") { engine::Open<MedalTrackDialog>(); }

void MedalTrackLeague::SetupLeague(LeagueType league) {
  using enum LeagueType;
  leagueType = league;
  if (const auto* look = LeagueManager::GetDifficultyAsset(league)) {
    _leagueNameText->text = look->Name;
    leagueImage->art.name = look->Icon;
  }
  const auto isOneOf = [&](std::initializer_list<LeagueType> leagues) {
    return std::find(leagues.begin(), leagues.end(), league) != leagues.end();
  };
  if (_leagueMultiplyerX2) _leagueMultiplyerX2->SetActive(isOneOf({AdamantineII, ObsidianII, PlutoniumII, UraniumII}));
  if (_leagueMultiplyerX3)
    _leagueMultiplyerX3->SetActive(isOneOf({AdamantineIII, ObsidianIII, PlutoniumIII, UraniumIII}));
}
void MedalTrackLeague::FirstFrame() {
  auto* animator = Owner().Get<Machine>();
  if (!animator) return;
  if (LeagueManager::IsLeagueUnlocked(leagueType)) return animator->Set("Trig-UnlockedState");
  animator->Set("Trig-LockedState");
  NotificationManager::AddObserver(this, LeagueManager::LeagueUpdated, [this, animator] {
    if (!LeagueManager::IsLeagueUnlocked(leagueType)) return;
    animator->Set("Trig-Reveal");
    NotificationManager::RemoveObserver(this);
  });
}

void MedalTrackPositionControl::FirstFrame() {
  _medalDisplayWidget->SetSpecificIndex(medalIndex);
  const auto& info = LeagueManager::Info();
  const auto current = LeagueManager::CurrentLeague();
  if (league < current || (league == current && medalIndex < info.medalCount)) return ShowMedal();
  ShowPosition();
  MarkNext(info.medalCount);
  NotificationManager::AddObserver(this, LeagueManager::LeagueProgressUpdated, [this](const Notification& posted) {
    if (const auto* progress = posted.Data<LeagueProgressNotification>()) UpdateDisplay(*progress);
  });
}
void MedalTrackPositionControl::ShowMedal() {
  state = State::Medal;
  if (next) next->SetActive(false);
  Owner().Get<Machine>()->Set("Trig-MedalSpawn");
  NotificationManager::RemoveObserver(this);
}
void MedalTrackPositionControl::ShowPosition() {
  state = State::Position;
  Owner().Get<Machine>()->Set("Trig-Dot");
}
void MedalTrackPositionControl::MarkNext(int medalCount) {
  if (hole) hole->SetActive(medalIndex != medalCount);
  if (next) next->SetActive(medalIndex == medalCount);
}
void MedalTrackPositionControl::UpdateDisplay(const LeagueProgressNotification& progress) {
  _medalDisplayWidget->SetSpecificIndex(medalIndex);
  const bool reached = progress.leagueType == league ? medalIndex < progress.medalCount : league < progress.leagueType;
  reached ? RevealMedal() : MarkNext(progress.medalCount);
}
void MedalTrackPositionControl::RevealMedal() {
  SoundManager::PlaySound("ChallengeCollect");
  ShowMedal();
  if (poolManager) StartRoutine(ShowSpark());
}
engine::Routine MedalTrackPositionControl::ShowSpark() {
  const Ref spark(poolManager->GetPoolObject(Owner().Parent()->name));
  spark->PutOver(Owner());
  co_await engine::Seconds(sparkDuration);
  if (spark) spark->SetStateActive(true);
}

void MedalTrackMedalCount::FirstFrame() {
  ShowCount();
  for (auto changed : {LeagueManager::LeagueProgressUpdated, LeagueManager::LeagueUpdated})
    NotificationManager::AddObserver(this, changed, &MedalTrackMedalCount::ShowCount);
}
void MedalTrackMedalCount::ShowCount() {
  const int count = LeagueManager::CurrentLeague() == league ? LeagueManager::Info().medalCount : 0;
  leagueCountLabel->text = std::to_string(count);
}

void MedalTrackControl::FirstFrame() {
  scrollRect = Owner().Get<engine::Scroll>();
  StartRoutine(Start());
}
engine::Routine MedalTrackControl::Start() {
  co_await engine::Until([] { return bool(PlayFabManager::TitleData().leaguesConfigId); });
  BuildControl();
  co_await engine::NextFrame();  // the track has its size now
  CenterOnCurrentLeague(false);
  NotificationManager::AddObserver(this, AppController::PlayerChangedNotification, &MedalTrackControl::BuildControl);
  if (isUseCanterAfterAddLeague)
    NotificationManager::AddObserver(this, LeagueManager::LeagueUpdated, [this] { StartRoutine(Follow()); });
}
engine::Routine MedalTrackControl::Follow() {
  co_await engine::Seconds(delayLeagueUpdate);
  BuildPlaces();  // the leagues themselves stay: the new one is still coming to light
  co_await engine::NextFrame();
  CenterOnCurrentLeague(true);
}

void MedalTrackControl::BuildControl() {
  Object& row = *scrollRect->content;
  for (auto& old : row.Children()) old->Destroy();
  for (auto& league : LeagueManager::AvailableLeagues())
    engine::Make<MedalTrackLeague>(trackLeaguePrefab.name, row).SetupLeague(league.type);
  BuildPlaces();
}
void MedalTrackControl::BuildPlaces() {
  Object& row = *scrollRect->content;
  const auto current = LeagueManager::CurrentLeague();
  size_t behind = 0;
  for (auto& child : row.Children()) {
    const auto* league = child->Get<MedalTrackLeague>();
    if (!league) child->Destroy();
    if (league && league->leagueType == current) behind = child->Index() + 1;
  }
  nextMedal = nullptr;
  if (!behind) return;
  const auto place = [&](auto& part) -> auto& {
    part.league = current;
    part.Owner().MoveTo(behind++);
    return part;
  };
  const auto* last = LeagueManager::LastAvailableLeague();
  if (last && last->type == current)
    nextMedal = place(engine::Make<MedalTrackMedalCount>(trackMaxLeagueIndicatorPrefab.name, row)).Owner();
  const auto& info = LeagueManager::Info();
  for (int i = 0; info.next() && i < info.next()->medals(); ++i) {
    auto& position = place(engine::Make<MedalTrackPositionControl>(trackPositionPrefab.name, row));
    position.medalIndex = i, position.poolManager = poolManager;
    if (info.medalCount >= i) nextMedal = position.Owner();
  }
}

void MedalTrackControl::CenterOnCurrentLeague(bool animated) {
  if (!nextMedal) return;
  engine::LayoutNow(Owner());
  const float from = scrollRect->Offset().x;
  scrollRect->Reveal(*nextMedal);
  const float to = scrollRect->Offset().x;
  if (!animated) return;
  scrollRect->SetOffset({from, 0});
  engine::Animate(*scrollRect, recenterAnimationDuration, [this, from, to](float t) {
    scrollRect->SetOffset({from + (to - from) * t, 0});
  }).Eased(engine::Ease::Linear);
}

void MedalTrackDialog::FirstFrame() {
  close->clicked = [this] { Dismiss(); };
}
}
