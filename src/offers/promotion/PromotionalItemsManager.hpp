#pragma once
#include <memory>

#include "app/Singletons.hpp"
#include "offers/promotion/PromotionalTypeData.hpp"

namespace cribbage {
class PromotionalTypeSystem;

// Decides what the lobby's news show, and in which order. They are there only when they can be filled.
class PromotionalItemsManager : public SingleToneClass<PromotionalItemsManager>, public engine::Living {
 public:
  using Items = std::vector<Ptr<PromotionalTypeData>>;
  static constexpr auto NEW_PROMOTIONAL_AREA = "newPromotionalArea";
  PromotionalItemsManager();
  ~PromotionalItemsManager();

  static Items GetPromotionalItems();
  static bool IsPromoAvailable();  // as of the last time that somebody asked for the items
  static bool WasActivated();      // this player has had something new once; then the old offer cards are over
  static void PostUpdateNotification();

  // For testers: switches a type off, or on again.
  static void SwitchBannedItem(const std::string& typeID);
  static bool CheckOnBanned(const std::string& typeID);
  static std::vector<std::string> GetAllRegisteredPromotionalTypes();
  static void ShowToTester(const std::string& typeID);  // this one alone, whatever the rules say

 private:
  void RegisterSystems(const std::string& configId);
  void CheckForActivation();
  Items CollectPromotionalItems();

  int _defaultCapacity = 0;
  std::vector<std::unique_ptr<PromotionalTypeSystem>> _registeredChekersSystems;  // as the configuration has them
  std::vector<std::string> _promoBannedList;
  bool isForTester = false;
};
}
