#pragma once
#include <functional>

#include "app/ItemTypes.hpp"
#include "app/records/CatalogItem.hpp"
#include "base/counted.hpp"

namespace cribbage {
// Something that a player receives: first it is shown, then he collects it.
class Reward : public Counted {
 public:
  explicit Reward(RewardType type = RewardType::None) : type(type) {}
  Reward(RewardType type, int amount) : type(type) { SetAmount(amount); }
  RewardType type;
  std::map<std::string, Json> properties;
  int amount() const { return properties.at("amount").get<int>(); }
  void SetAmount(int value) { properties["amount"] = value; }
  virtual void Collect();  // throws for one that only describes what another part grants

  static Ptr<Reward> GetReward(const CatalogItem& catalogItem, int quantity);  // throws for what is no reward
  static std::vector<Ptr<Reward>> FromCatalogItem(const CatalogItem& catalogItem);
};

class CoinReward : public Reward {
 public:
  explicit CoinReward(int coins) : Reward(RewardType::Coins, coins) {}
  bool isFromCatalogItem = false;  // the back end has granted them with their item
  void Collect() override;
};
class LevelUpCoinReward : public Reward {
 public:
  explicit LevelUpCoinReward(int coins) : Reward(RewardType::LevelUpDoubleCoins, coins) {}
  void Collect() override;
};
class XPReward : public Reward {
 public:
  explicit XPReward(int points) : Reward(RewardType::XP, points) {}
  void Collect() override;
};
// Hours of double experience from now on, whatever ran before.
class XPBonusReward : public Reward {
 public:
  explicit XPBonusReward(int hours) : Reward(RewardType::XPBonus, hours) {}
  void Collect() override;
};

// What the back end has granted already.
class GrantedReward : public Reward {
 public:
  using Reward::Reward;
  void Collect() override;
};
struct GoldenHandReward : GrantedReward {
  explicit GoldenHandReward(int count) : GrantedReward(RewardType::GoldenHand, count) {}
};
struct UndoPowerupReward : GrantedReward {
  explicit UndoPowerupReward(int count) : GrantedReward(RewardType::Undo, count) {}
};
struct PointDoublerPowerupReward : GrantedReward {
  explicit PointDoublerPowerupReward(int count) : GrantedReward(RewardType::PointDoubler, count) {}
};

// These only say what a video brought.
struct InstantCompleteReward : Reward {
  InstantCompleteReward() : Reward(RewardType::InstantComplete) {}
};
struct MoveHintReward : Reward {
  explicit MoveHintReward(int count) : Reward(RewardType::MoveHint, count) {}
};

class FTUERewardData : public Reward {
 public:
  FTUERewardData(int coins, std::function<void()> clicked)
      : Reward(RewardType::Coins, coins), clicked(std::move(clicked)) {}
  void Collect() override { clicked(); }

 private:
  std::function<void()> clicked;
};
}
