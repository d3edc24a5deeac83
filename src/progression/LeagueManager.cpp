/*
 * Tracks the player's league and medals and moves the player up. The state itself lives in
 * PlayFabManager, and the costs come from its title data. For a grant, AddMedals reports the
 * medals and starts a coroutine that books them, posts progress one medal at a time and then calls
 * the completion handler. MedalWasAdded is one such handler: it promotes when there are enough
 * medals and then syncs. The sprite lookups turn league and medal count into one running medal
 * number.
 */
#include "progression/LeagueManager.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/Singletons.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabExchange.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/ABTestMedalSprites.hpp"
#include "cloud/variables/DifficultyAssetABTestController.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "goals/GoalsSystem.hpp"
#include "offers/SinglePlayerEventsManager.hpp"
#include "progression/ui/DifficultyUnlockedDialog.hpp"

namespace cribbage {
// A league is asked for before the manager is made, and after it.
static LeagueManager* sharedLeagueManager;
constexpr NotificationName kProgressionCollected{"ps:collect"};

// nextId is computed from currentId, so currentId must be declared before it in the class.
LeagueInfo::LeagueInfo(LeagueType type, int medalCount)
    : medalCount(medalCount),
      currentId(LeagueManager::GetLeagueId(type)),
      nextId(LeagueManager::FindNextLeagueId(currentId)) {}
LeagueInfo::LeagueInfo(std::string id) : currentId(std::move(id)), nextId(LeagueManager::FindNextLeagueId(currentId)) {}
const League* LeagueInfo::current() const { return LeagueManager::LeagueWithId(currentId); }
const League* LeagueInfo::next() const { return LeagueManager::LeagueWithId(nextId); }
int League::medals() const { return LeagueManager::GetCostLeagueByType(type); }

const LeagueDefinition& LeagueManager::leagueDefinitions() { return *PlayFabManager::TitleData().leagues; }
const LeagueInfo& LeagueManager::Info() { return PlayFabManager::LeagueInfo(); }
const League* LeagueManager::LastAvailableLeague() {
  const auto& leagues = AvailableLeagues();
  return leagues.empty() ? nullptr : &leagues.back();
}
template <class F>
static const League* FindLeague(F matches) {
  const auto& leagues = LeagueManager::AvailableLeagues();
  const auto found = std::find_if(leagues.begin(), leagues.end(), matches);
  // Points into the league list itself, not to a copy. FindNextLeagueId depends on this, as it
  // compares addresses and steps to the neighbour.
  return found == leagues.end() ? nullptr : &*found;
}
const League* LeagueManager::LeagueWithId(const std::string& id) {
  return FindLeague([&](auto& league) { return league.id == id; });
}
std::string LeagueManager::GetLeagueId(LeagueType leagueType) {
  const auto* league = FindLeague([&](auto& one) { return one.type == leagueType; });
  return league ? league->id : std::string();
}
std::string LeagueManager::FindNextLeagueId(const std::string& leagueId) {
  const auto* league = LeagueWithId(leagueId);
  // The order of the list is the order of promotion. An unknown id and the last league both give
  // an empty id.
  return league && league != LastAvailableLeague() ? league[1].id : std::string();
}
LeagueType LeagueManager::CurrentLeague() {
  const auto* league = Info().current();
  // Coal stands in when the current id isn't in the list.
  return league ? league->type : LeagueType::Coal;
}

int LeagueManager::GetCostLeagueByType(LeagueType leagueType) {
  const auto variant = VariableManager::GetVariable(ABTestPredefinedVariable::LeaguesConfigId, "Default");
  // The title data holds several cost tables, and the variable names the one that applies. A
  // league without an entry there costs 0.
  for (auto& costs : PlayFabManager::TitleData().leaguesConfigId->dataDifficultyLeague)
    if (costs.difficultyType == variant)
      for (auto& league : costs.dataLeague)
        if (league.leagueType == leagueType) return league.leagueCost;
  return 0;
}
int LeagueManager::MedalsRequired() {
  const auto* next = Info().next();
  // The cost of the next league, not of the current one; 0 when there is no next.
  return next ? next->medals() : 0;
}
int LeagueManager::MedalsRemaining() { return std::max(0, MedalsRequired() - Info().medalCount); }
// At a cost of 10, 7 medals leave 3 and 12 leave 0, which is ready. In the last league nothing
// remains either, so the first test is needed to prevent a promotion there.
bool LeagueManager::ReadyToLevelUp() { return MedalsRequired() != 0 && MedalsRemaining() == 0; }

engine::Task<> LeagueManager::Initialize() {
  sharedLeagueManager = this;
  NotificationManager::AddObserver(this, Notifications::ChallengeCollected, [] {
    const int medals = SinglePlayerEventsManager::MedalMultiplier();
    LogInfo("Adding {} medals", medals);
    // This notification just syncs after the grant, whereas the one below runs MedalWasAdded and
    // so can promote.
    AddMedals(medals, AddMedalSource::ChallengeComplete, [] { PlayFabManager::Sync(); });
  });
  NotificationManager::AddObserver(this, kProgressionCollected, [] {
    AddMedals(SinglePlayerEventsManager::MedalMultiplier(), AddMedalSource::ChallengeComplete, MedalWasAdded);
  });
  NotificationManager::AddObserver(this, PlayFabManager::LeagueUpdatedNotification,
                                   [] { NotificationManager::PostNotification(LeagueUpdated); });
  return engine::Finished();
}
void LeagueManager::MedalWasAdded() {
  NotificationManager::PostNotification(LeagueAddedMedal);
  LogInfo("Adding {} medals", SinglePlayerEventsManager::MedalMultiplier());
  // The coroutine has booked the medals before it calls this handler, so the check includes them.
  // The sync comes last, after a possible promotion.
  if (ReadyToLevelUp()) {
    Promote();
    if (GoalsSystemManager::Instance().GoalsSystemType() == EnumGoalsSystem::oldGoalsSystem)
      DifficultyUnlockedDialog::Show(CurrentLeague(), {});
  }
  PlayFabManager::Sync();
}

void LeagueManager::AddMedals(int count, AddMedalSource source, std::function<void()> completionHandler) {
  AnalyticsManager::MedalsEarned(count, source);
  CoroutineHelper::Instance().StartRoutine(AddMedalsCoroutine(count, std::move(completionHandler)));
  if (source == AddMedalSource::DifficultyPurchase) PlayFabExchange::CountMedals(-count);  // the back end has sold them
}
engine::Routine LeagueManager::AddMedalsCoroutine(int count, std::function<void()> completionHandler) {
  // Both must be read before the medals are booked, since the loop counts from the old state. With
  // 7 medals, 3 remaining and a grant of 2, it posts 8 and 2, then 9 and 1.
  int remaining = MedalsRemaining(), shown = Info().medalCount;
  PlayFabManager::LeagueAddMedals(count);
  isMedalGranting = true;
  for (int i = 0; i < count; ++i) {
    NotificationManager::PostNotification(sharedLeagueManager, LeagueProgressUpdated,
                                          LeagueProgressNotification{CurrentLeague(), ++shown, --remaining});
    co_await engine::Seconds(medalCollectDelay);
  }
  // Posted after every grant, whether or not the medals suffice for the next league. The handler
  // runs after isMedalGranting is cleared.
  NotificationManager::PostNotification(sharedLeagueManager, LeagueUpReadyNotification);
  isMedalGranting = false;
  if (completionHandler) completionHandler();
}

void LeagueManager::Promote() {
  // Doesn't check the medals itself: LevelUp and MedalWasAdded do so first, while the debug call
  // skips the check.
  PlayFabManager::LeagueLevelUp(Info().nextId);
  for (auto name : {LeagueUpdated, LeagueProgressUpdated, LeagueUP})
    NotificationManager::PostNotification(sharedLeagueManager, name);
}
void LeagueManager::LevelUp() {
  if (ReadyToLevelUp()) Promote();
}
void LeagueManager::DebugUnlockCurrentLeague() { Promote(); }
void LeagueManager::Reset() {
  const auto& leagues = AvailableLeagues();
  const auto first = leagues.empty() ? std::string() : leagues.front().id;
  // Back to the first league. The notification follows, so that the league and remaining medals it
  // carries are read after the reset.
  PlayFabManager::LeagueReset(first, FindNextLeagueId(first));
  NotificationManager::PostNotification(sharedLeagueManager, LeagueProgressUpdated,
                                        LeagueProgressNotification{CurrentLeague(), 0, MedalsRemaining()});
}

const DifficultyAssetDataModel* LeagueManager::GetDifficultyAsset(LeagueType leagueType) {
  return DifficultyAssets::Active().Find(leagueType);
}
const ChallengeDifficultyAssetData* LeagueManager::GetChallengeDifficultyAsset(const std::string& challengeID) {
  for (auto& data : DifficultyAssets::Active().ChallengeDifficultyAssetDataList)
    if (data.ChallengeId == challengeID) return &data;
  return nullptr;
}
bool LeagueManager::IsAssedIDExist(const std::string& assedID) {
  return DifficultyAssets::Shared().IsAssetExistInTest(assedID);
}
int LeagueManager::GetMedalIndex(const League* league, int medalWithinLeague) {
  // Adds the costs of all leagues below the given one. With costs of 0, 5 and 10, the third medal
  // towards the league that costs 10 has index 0 + 5 + 3 = 8. Without a league, which is the case
  // at the top, all costs are added and counting goes on after the last.
  int index = medalWithinLeague;
  for (auto& one : AvailableLeagues())
    if (!league || one.type < league->type) index += one.medals();
  return index;
}
int LeagueManager::GetNextMedalIndex() { return GetMedalIndex(Info().next(), Info().medalCount); }
std::string LeagueManager::GetSpriteForNextMedal() {
  return ABTestMedalSprites::GetSpriteForMedalIndex(GetNextMedalIndex());
}
std::string LeagueManager::GetSpriteForLastMedal() {
  return ABTestMedalSprites::GetSpriteForMedalIndex(GetNextMedalIndex() - 1);
}
std::string LeagueManager::GetSpriteForNthMedalInNextLeague(int medalWithinLeague) {
  return ABTestMedalSprites::GetSpriteForMedalIndex(GetMedalIndex(Info().next(), medalWithinLeague));
}
}
