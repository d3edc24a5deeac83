#pragma once
#include "app/records/CustomData.hpp"
#include "app/records/PlayFab.hpp"
#include "backend/WaitForPlayFab.hpp"

namespace cribbage {
// One that waits in the queue of the second generation of offers.
struct OfferRequestData {
  RevampedInstanceCustomData revampedInstanceCustomData;
  std::string offerId, id;  // of the catalogue; of this request
  bool isSpecific = false;  // else the back end chooses
  int failures = 0;
  void Fields(Archive& a);
};

// Special offers: items that the back end grants, and that are used up when they are taken or end.
struct PlayFabOffers {
  using Instances = std::vector<ItemInstance>;
  using ScriptHandler = std::function<void(const ExecuteCloudScriptResult&)>;
  // The container is the reply's JSON, or null; OfferContainer::Parse reads it. The error names what went wrong.
  using OfferAnswer =
      std::function<void(const OfferRequestData& request, const Json& container, const std::string& error)>;
  static void ConsumeOffer(const ItemInstance& offer);
  static void DismissOffer(const ItemInstance& offer);
  static void RemoveOffer(const ItemInstance& offer);
  static void GrantOffer(const std::string& offerId,
                         std::function<void(const Instances& items, const std::string& error)> handler);
  static WaitForResult<Instances, std::string> GrantOffer(const std::string& offerId);
  static void AddGrandOffer(const std::string& commandName, const std::string& offerID, EnumGrandOfferType type,
                            ScriptHandler callback);
  static void SetOfferConfigIdCommand(const std::string& offersConfigId, std::function<void()> callback);
  static void GrantGenericOfferCommand(const OfferRequestData& offerRequestData, OfferAnswer callback);
  static void GrantSpecificOfferCommand(const OfferRequestData& offerRequestData, OfferAnswer callback);
  static bool CanBeHad(const ItemInstance& offer);
  static void ManageOfferQueue(std::function<void(const Json& container)> callback);
};
}
