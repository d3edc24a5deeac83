#include "offers/promotion/PromotionalTypeSystem.hpp"

#include "backend/PlayerSegmentsManager.hpp"
#include "base/text.hpp"
#include "base/type_name.hpp"
#include "offers/promotion/PromotionalItemsManager.hpp"

namespace cribbage {
using NewsSystem = PromotionalTypeSystem;

static std::string ValueIn(const NewsSystem::Entry& entry, const std::string& key) {
  const auto found = entry.find(key);
  return found == entry.end() ? std::string() : found->second;
}
std::vector<std::string> NewsSystem::ListIn(const NewsSystem::Entry& entry, const std::string& key) {
  auto parts = base::Split(ValueIn(entry, key), ';');
  std::erase(parts, "");
  return parts;
}

std::unique_ptr<NewsSystem> NewsSystem::TryGetPromotionalCheckerByID(const NewsSystem::Entry& customData,
                                                                     int priority) {
  auto system = New(ValueIn(customData, "id"));
  if (!system) return nullptr;
  system->id = ValueIn(customData, "id");
  const auto& made = *system;
  system->reactionEventName = TypeName(typeid(made)) + "_Reaction";
  system->_segments = ListIn(customData, "segmetns");
  system->DefaultPriority = priority;
  NotificationManager::AddObserver(system.get(), NotificationName(system->reactionEventName),
                                   [system = system.get()](const Notification& n) {
                                     system->ReactionListener(n);
                                     LogInfo("{} catch reaction event", n.name);
                                   });
  system->Begin(customData);
  return system;
}

bool NewsSystem::CheckOnAddPromotionalItems() const {
  const auto isIn = [](auto& name) { return PlayerSegmentsManager::Instance().CheckOnSegmentByName(name); };
  return std::none_of(_segments.begin(), _segments.end(), isIn);
}
void NewsSystem::UpdateWhen(NotificationName occasion) {
  NotificationManager::AddObserver(this, occasion, [] { PromotionalItemsManager::PostUpdateNotification(); });
}
}
