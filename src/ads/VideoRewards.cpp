/*
 * Keeps what a video has earned as an entry in the player's record until it is paid out. Note
 * writes the entry and returns its id, Collect removes the entry and pays it, and CollectAll does
 * so for whatever is left. A screen gets a Reward from ToCollect that carries the id and leads
 * back to Collect.
 */
#include "ads/VideoRewards.hpp"

#include "app/JoinedRecord.hpp"
#include "app/PlayerRecord.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/SureCall.hpp"
#include "base/guid.hpp"
#include "goals/rewards/Reward.hpp"

namespace cribbage {
struct VideoRewards::Entry {
  std::string id, item;
  RewardType type{};
  int amount = 0;
  void Fields(Archive& a) { a("id", id), a("item", item), a("type", type), a("amount", amount); }
};
static PlayerRecord<std::vector<VideoRewards::Entry>> earned{"videos:earned"};
static const JoinedRecord joinedVideos{earned.key};

std::string VideoRewards::Note(RewardType type, int amount, const std::string& item) {
  const auto id = base::NewGuid();
  earned.Change([&](auto& mine) { mine.push_back({id, item, type, amount}); });
  return id;
}

static void GrantItemOfVideo(const std::string& item) {
  // The inventory is reloaded after a successful grant, because the item was added at the back
  // end; a refusal is logged and the entry isn't restored.
  SureCall::Send({.script = "grantItem", .arguments = {{"itemId", item}, {"source", "video"}}},
                 [=](const SureAnswer& answer) {
                   if (answer.refusal)
                     LogError("Item id= {} not granted", item);
                   else
                     PlayFabManager::ReloadInventory();
                 });
}
void VideoRewards::Collect(const std::string& id) {
  const auto& mine = *earned;
  const auto found = std::find_if(mine.begin(), mine.end(), [&](auto& entry) { return entry.id == id; });
  // An id that is gone has been paid already, so a second call ends here.
  if (found == mine.end()) return;
  // A copy, because the erase below invalidates what `found` points to.
  const Entry entry = *found;
  // Both are written with this frame: the note goes, and what it brings is on its way.
  earned.Change([&](auto& all) { std::erase_if(all, [&](auto& other) { return other.id == id; }); });
  if (!entry.item.empty()) return GrantItemOfVideo(entry.item);
  if (entry.type == RewardType::XPBonus)
    XPBonusReward(entry.amount).Collect();
  else
    PlayFabManager::Earn("RewardedVideoAd", entry.amount);
}
void VideoRewards::CollectAll() {
  // Walks a copy, since Collect erases from the record during the loop. Each is guarded by itself,
  // so that one failure doesn't keep the rest from being paid.
  for (auto& entry : std::vector(*earned)) Guarded("reward of a video", [&] { Collect(entry.id); });
}

namespace {
class NotedReward : public Reward {
 public:
  NotedReward(std::string id, RewardType type, int amount) : Reward(type, amount), id(std::move(id)) {}
  // Pays what the entry says; the type and amount given to the constructor only describe the
  // reward to the screen.
  void Collect() override { VideoRewards::Collect(id); }

 private:
  const std::string id;
};
}
Ptr<Reward> VideoRewards::ToCollect(const std::string& id, RewardType type, int amount) {
  return New<NotedReward>(id, type, amount);
}
}
