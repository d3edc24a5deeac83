/*
 * Keeps the player's running perks in a saved record and ends them when their time is over.
 * ActivatePerk either adds a perk with a duration to that list or does the work of one without at
 * once. Update first cuts expiry dates that lie too far ahead, then removes what has expired and
 * tells observers. An ActivePerk holds only the id of its perk; the definition is looked up in the
 * title data and may be missing there. Whoever edits an entry in place must save the record
 * afterwards.
 */
#include "progression/PerkManager.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/PlayerRecord.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "engine/time.hpp"
#include "goals/ChallengeManager.hpp"
#include "progression/LeagueManager.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
void ActivePerk::Fields(Archive& a) {
  a("perkId", perkId), a("expiryDate", expiryDate), a("uses", uses), a("coinsSpent", coinsSpent);
}

REGISTER_SAVED(ActivePerk)
static PerkManager* sharedPerkManager;
// An ordinary date, so that Expired and HoursRemaining need no special case for perks without an
// end.
static const Utc kNever = std::chrono::sys_days(std::chrono::year(9999) / 12 / 31) + std::chrono::hours(23);

// Title data may hold a number as text: "30" and 30 both give 30. Text that is no number, a
// missing property and other kinds of value give 0.
static double NumberOf(const Json& value) {
  if (value.is_string()) return std::strtod(value.get_ref<const std::string&>().c_str(), nullptr);
  return value.is_number() ? value.get<double>() : 0;
}
static std::string TextOf(const Json& value) { return value.is_string() ? value.get<std::string>() : std::string(); }
Json Perk::GetProperty(const std::string& name) const {
  const auto found = properties.find(name);
  return found == properties.end() ? Json() : found->second;
}
// In minutes. -1 means without end; 0, which a missing property gives too, means that the perk
// works at once and never enters the list.
int Perk::Duration() const { return int(NumberOf(GetProperty("duration"))); }
std::string Perk::PurchaseId() const { return TextOf(GetProperty("purchaseId")); }
std::string Perk::PrefabPath() const { return TextOf(GetProperty("prefabPath")); }
float Perk::Discount() const { return float(NumberOf(GetProperty("discount"))); }
float Perk::Multiplier() const { return float(NumberOf(GetProperty("multiplier"))); }
int Perk::Amount() const { return int(NumberOf(GetProperty("amount"))); }
GameMode Perk::GameMode() const {
  auto mode = cribbage::GameMode::None;
  TryParse(TextOf(GetProperty("gameMode")), mode, mode);
  return mode;
}
bool Perk::IsActive() const { return bool(PerkManager::ActivePerkWithId(id)); }

ActivePerk::ActivePerk(const cribbage::Perk& perk)
    : perkId(perk.id),
      expiryDate(perk.Duration() == -1 ? kNever : engine::TheClock().UtcNow() + std::chrono::minutes(perk.Duration())) {
}
bool ActivePerk::Expired() const { return expiryDate <= engine::TheClock().UtcNow(); }
double ActivePerk::HoursRemaining() const {
  const std::chrono::duration<double, std::ratio<3600>> left = expiryDate - engine::TheClock().UtcNow();
  // A perk with 90 minutes left gives 1.5; an expired one gives 0, not a negative number.
  return std::max(0., left.count());
}
void ActivePerk::SetExpiryDate(std::chrono::milliseconds fromNow) {
  expiryDate = engine::TheClock().UtcNow() + fromNow;
  // This is also what gets the new date saved, through the observer added in
  // PerkManager::Initialize.
  NotificationManager::PostNotification(this, PerkManager::PerkExpiryChangedNotification, this);
}
// Null is a normal result for an old saved perk, so callers have to check it.
const Perk* ActivePerk::Perk() const {
  const auto* perk = PerkManager::PerkWithId(perkId);
  if (!perk) LogError("Perk not found: {}", perkId);
  return perk;
}

namespace {
struct OwnPerks {
  PerkManager::ActiveList active;
  std::string last;
  void Fields(Archive& a) {
    a("active", active), a("last", last);
    // Entries that came out null are dropped, because the loops over this list use each one
    // without a check.
    if (a.Reading()) std::erase(active, nullptr);
  }
};
PlayerRecord<OwnPerks> perks{"perks:active"};
const PerkManager::ActiveList& MyPerks() { return perks->active; }
}

engine::Task<> PerkManager::Initialize() {
  sharedPerkManager = this;
  NotificationManager::AddObserver(this, PerkExpiryChangedNotification, [] { perks.Save(); });
  ComponentManager::TryAddServiceToList(*this);
  return engine::Finished();
}
const std::vector<Perk>& PerkManager::AllPerks() { return *PlayFabManager::TitleData().perks; }
const PerkManager::ActiveList& PerkManager::ActivePerks() { return MyPerks(); }
const Perk* PerkManager::PerkWithId(const std::string& perkId) {
  for (auto& perk : AllPerks())
    if (perk.id == perkId) return &perk;
  return nullptr;
}
// Finds the earliest one. ActivatePerk does not look for duplicates, so a perk activated twice has
// two entries, and the second is found only after the first is gone.
Ptr<ActivePerk> PerkManager::ActivePerkWithId(const std::string& perkId) {
  for (auto& active : MyPerks())
    if (active->perkId == perkId) return active;
  return {};
}
// Perks that the title data no longer has are left out, since their type is unknown.
PerkManager::ActiveList PerkManager::GetActivePerks(PerkType perkType) {
  ActiveList found;
  for (auto& active : MyPerks())
    if (const auto* perk = active->Perk(); perk && perk->type == perkType) found.push_back(active);
  return found;
}

Ptr<ActivePerk> PerkManager::ActivatePerk(const std::string& id) {
  if (const auto* perk = PerkWithId(id)) return ActivatePerk(*perk);
  LogError("PerkId not found: {}", id);
  return {};
}
static void WorkAtOnce(const Perk& perk) {
  if (perk.id == "perk.completeAllTimers")
    ChallengeManager::EnumerateActiveChallenges([](ActiveChallenge& challenge) {
      if (challenge.state == ChallengeState::Charging) challenge.CompleteRecharge(0);
    });
  else if (perk.type == PerkType::Coins)
    PlayFabManager::CollectCoinReward(perk.Amount());
  else
    LogError("Unknown perk: {}", perk.id);
}
Ptr<ActivePerk> PerkManager::ActivatePerk(const Perk& perk) {
  Ptr<ActivePerk> active;
  if (perk.Duration() != 0) {
    active = New<ActivePerk>(perk);
    // Added before the notification, so that observers already find it in the list.
    perks.Change([&](OwnPerks& mine) { mine.active.push_back(active); });
    NotificationManager::PostNotification(sharedPerkManager, PerkCreatedNotification, perk);
  } else
    WorkAtOnce(perk);
  // Remembered for both kinds of perk, so that AvailablePerks does not offer the same one twice in
  // a row.
  perks.Change([&](OwnPerks& mine) { mine.last = perk.id; });
  return active;
}

static void Expire(const Ptr<ActivePerk>& active) {
  // Removed first: whoever hears of the expiry no longer finds the perk active. The caller must
  // pass a pointer of its own, not a reference into this list, which erasing would change.
  perks.Change([&](OwnPerks& mine) { std::erase(mine.active, active); });
  const auto* perk = active->Perk();
  NotificationManager::PostNotification(sharedPerkManager, PerkManager::PerkExpiredNotification,
                                        perk ? Payload(*perk) : Payload());
  AnalyticsManager::LogPerkExpired(*active);
}
// The clock may have been ahead when it began. Offers choose their own time, of some hours.
static bool ShortenToDuration(ActivePerk& active) {
  const auto* perk = PerkManager::PerkWithId(active.perkId);
  if (!perk || perk->Duration() < 0) return false;
  // A perk of 60 minutes that would end in 3 hours is cut to 60 minutes from now. So SetExpiryDate
  // cannot lengthen a perk beyond its duration for longer than until the next Update; offers may
  // have up to 24 hours.
  const std::chrono::minutes longest(perk->id.starts_with("perk.offer.") ? 24 * 60 : perk->Duration());
  const auto end = engine::TheClock().UtcNow() + longest;
  if (active.expiryDate <= end) return false;
  active.expiryDate = end;
  return true;
}
void PerkManager::Update() {
  const auto& mine = MyPerks();
  // Counts instead of using any_of, which would stop at the first shortened perk and leave the
  // others as they are. One save covers them all.
  if (std::count_if(mine.begin(), mine.end(), [](auto& active) { return ShortenToDuration(*active); })) perks.Save();
  // Spares the copy below when nothing has expired.
  if (std::none_of(mine.begin(), mine.end(), [](auto& active) { return active->Expired(); })) return;
  // Loops over a copy, because Expire erases from the list itself.
  for (auto& active : ActiveList(mine))
    if (active->Expired()) Expire(active);
}
void PerkManager::ForceExpire(const Perk& perk) {
  if (const auto active = ActivePerkForPerk(perk)) Expire(active);
}
void PerkManager::UsePerk(const Perk* perk, int coinsSpent) {
  // A null perk or one that is not active is ignored.
  const auto active = perk ? ActivePerkForPerk(*perk) : Ptr<ActivePerk>();
  if (!active) return;
  ++active->uses, active->coinsSpent += coinsSpent;
  perks.Save();
}

std::vector<const Perk*> PerkManager::AvailablePerks() {
  // Null at the top of the ladder; then perks with a league filter are not offered at all.
  const auto* next = LeagueManager::Info().next();
  std::vector<const Perk*> offered;
  for (auto& perk : AllPerks()) {
    const auto league = perk.filters.find("leagueLevel");
    // The filter names the league the player is heading for, not the current one.
    const bool isOfLeague =
        league == perk.filters.end() || (next && league->second == Json(std::string(Name(next->type))));
    const bool isBought = !perk.PurchaseId().empty() && PurchaseManager::IsPurchased(perk.PurchaseId());
    // Offers are left out here, as are perks that run already, were bought, or were the last to be
    // activated.
    if (!perk.IsActive() && perk.id.find("perk.offer.") == perk.id.npos && isOfLeague && !isBought &&
        perks->last != perk.id)
      offered.push_back(&perk);
  }
  return offered;
}
}
