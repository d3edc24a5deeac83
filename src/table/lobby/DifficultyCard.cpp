#include "table/lobby/DifficultyCard.hpp"

#include "app/NotificationManager.hpp"
#include "app/utils/Extensions.hpp"
#include "backend/AccountSetting.hpp"
#include "cloud/variables/DifficultyAssetABTestController.hpp"
#include "core/rules/GameConfiguration.hpp"
#include "table/lobby/ConfigurationController.hpp"
#include "table/lobby/DifficultyFaces.hpp"
#include "table/look/Rivals.hpp"

namespace cribbage {
REGISTER(DifficultyViewData)
REGISTER(DifficultyCard)

void DifficultyViewData::SetupLeague(LeagueType league) {
  const auto* look = DifficultyAssets::Active().Find(league);
  if (!look) return;
  if (_leagueNameText) _leagueNameText->text = look->Name;
  _leagueIcon->art.name = look->Icon;
  if (rival) rival->art.name = RivalOf(league);
  const int number = int(league) - int(LeagueType::Coal) + 1;
  const int step = number > 6 ? (number - 7) % 3 + 1 : 1;
  if (_leagueMultiplyerX2) _leagueMultiplyerX2->SetActive(step == 2);
  if (_leagueMultiplyerX3) _leagueMultiplyerX3->SetActive(step == 3);
}

void DifficultyButton::FirstFrame() { league->SetupLeague(LeagueManager::DifficultyToLeagueType(difficulty)); }
void DifficultyButton::Remove(std::function<void()> handler) {
  completionHandler = std::move(handler);
  RemoveAnimationCompleted();
}
void DifficultyButton::RemoveWith(const char* trigger, std::function<void()> handler) {
  auto* animator = Owner().Get<Machine>();
  if (!animator) return DifficultyButton::Remove(std::move(handler));
  completionHandler = std::move(handler);
  animator->Set(trigger);
}
void DifficultyButton::RemoveAnimationCompleted() {
  EventExtensions::SafeInvoke(std::exchange(completionHandler, {}));
  if (Alive()) Owner().Destroy();
}

DifficultyCard::State DifficultyCard::CurrentState() const {
  const int current = LeagueManager::CurrentDifficulty();
  if (difficulty > current + 1) return State::Future;
  if (difficulty > current) return State::Locked;
  return difficulty == current ? State::Active : State::Outdated;
}

void DifficultyCard::FirstFrame() {
  LoadCard();
  NotificationManager::AddObserver(this, ConfigurationController::LeagueUpdatedNotification, &DifficultyCard::LoadCard);
}

void DifficultyCard::LoadCard() {
  const State state = CurrentState();
  if (state == previousState) return;
  const auto& face = state == State::Future   ? lockedFuturePrefab
                     : state == State::Locked ? lockedPrefab
                     : state == State::Active ? activePrefab
                                              : outdatedPrefab;
  auto& fresh = engine::Make<DifficultyButton>(face.name, Owner());
  const std::string seen = fmt::format("diff_{}_displayed", difficulty);
  if (card) {
    if (auto* sale = dynamic_cast<DifficultyPurchaseCard*>(&fresh)) sale->unlocked = true;
    card->Owner().MoveTo(Owner().Children().size());
    card->Remove();
    IsFirstTimeAnywhere(seen);
  } else if (auto* playable = dynamic_cast<DifficultyActiveButton*>(&fresh); playable && state == State::Active) {
    playable->isNew = IsFirstTimeAnywhere(seen);
  }
  fresh.difficulty = difficulty;
  card = fresh;
  previousState = state;
}
}
