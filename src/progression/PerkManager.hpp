#pragma once
#include "app/ComponentManager.hpp"
#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "app/records/Perk.hpp"
#include "base/date.hpp"

namespace cribbage {
// A perk that works now.
class ActivePerk : public Saved {
 public:
  std::string perkId;
  Utc expiryDate{};
  int uses = 0, coinsSpent = 0;
  ActivePerk() = default;
  explicit ActivePerk(const cribbage::Perk& perk);
  bool Expired() const;
  double HoursRemaining() const;
  void SetExpiryDate(std::chrono::milliseconds fromNow);
  const cribbage::Perk* Perk() const;  // null when the title data has it no more
  void Fields(Archive& a) override;
};

// Gives perks and ends them when their time is over.
class PerkManager : public IInitializableService, public IUpdatableService {
 public:
  using ActiveList = std::vector<Ptr<ActivePerk>>;
  static constexpr NotificationName PerkCreatedNotification{"perk:created"}, PerkUpdatedNotification{"perk:created"},
      PerkExpiredNotification{"perk:expired"}, PerkExpiryChangedNotification{"perk:expiryChanged"};
  engine::Task<> Initialize() override;
  void Update() override;

  static const std::vector<Perk>& AllPerks();
  static const ActiveList& ActivePerks();
  static std::vector<const Perk*> AvailablePerks();  // to be offered
  static Ptr<ActivePerk> ActivatePerk(const std::string& id);
  static Ptr<ActivePerk> ActivatePerk(const Perk& perk);  // none: it has done its work at once
  static Ptr<ActivePerk> ActivePerkWithId(const std::string& perkId);
  static Ptr<ActivePerk> ActivePerkForPerk(const Perk& perk) { return ActivePerkWithId(perk.id); }
  static ActiveList GetActivePerks(PerkType perkType);
  static void ForceExpire(const Perk& perk);
  static void UsePerk(const Perk* perk, int coinsSpent);
  static const Perk* PerkWithId(const std::string& perkId);
};
}
