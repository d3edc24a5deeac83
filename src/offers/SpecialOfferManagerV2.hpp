#pragma once
#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "app/records/CustomData.hpp"
#include "app/records/ItemInstance.hpp"

namespace cribbage {
struct OfferNotifications {
  static constexpr NotificationName OfferCreatedNotification{"OfferCreatedNotification"},  // data: the ItemInstance
      OfferExpiredNotification{"SpecialOfferExpired"},                                     // its instance id
      OfferTimeExpiredNotificationByID{"SpecialOfferExpiredById"},                         // its item id
      OffersUpdatedNotification{"OffersUpdatedNotification"};
};

// What the back end's scripts for offers answer.
struct OfferContainer {
  std::vector<ItemInstance> ExpiredOffers;
  std::optional<std::vector<ItemInstance>> NewOffers;
  static OfferContainer Parse(const Json& reply);
  void Fields(Archive& a);
};

// Keeps the player's special offers: items that the back end grants, on its own account or because the game asked.
class SpecialOfferManagerV2 : public IInitializableService {
 public:
  static constexpr auto OfferCalssName = "TimedOffer2", LegacyOffersTagName = "OffersV2Compatible";
  SpecialOfferManagerV2();
  ~SpecialOfferManagerV2() override;
  static SpecialOfferManagerV2* sharedManager();  // null before the service has started
  engine::Task<> Initialize() override;

  static const std::vector<ItemInstance>& ActiveOffers();  // in the order in which they came
  static void SendRequestGenericNewOffer(const RevampedInstanceCustomData& instanceCustomData);
  static void SendRequestSpecialNewOffer(const RevampedInstanceCustomData& instanceCustomData,
                                         const std::string& offerId);
  static void ManageOfferQueue();
  static bool CheckForFrendlyOfferClass(const ItemInstance& offer);
  static void DebugCallGrantOffer();
  void CheckOfferState(const OfferContainer& offerContainer);

 private:
  struct Companions;
  using Offers = std::vector<ItemInstance>;
  void SetupOfferManager();
  void SetupOfferActiveList();
  static const ItemInstance* Find(const Offers& offers, const std::string& instanceId);
  void AddActiveOffer(const ItemInstance& offer);
  void RemoveActiveOffer(const ItemInstance& offer, bool isExpiredTime);
  static bool ExpirationTimeFinished(const ItemInstance& offer);
  void WatchEnds();
  engine::Routine OfferStateUpdate();
  Offers activeOffers;
  std::unique_ptr<Companions> companions;
  engine::RoutineHandle watching;
};
}
