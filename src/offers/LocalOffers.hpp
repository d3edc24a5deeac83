#pragma once
#include <memory>

#include "app/NotificationManager.hpp"
#include "app/PlayerRecord.hpp"
#include "app/records/CustomData.hpp"

namespace cribbage {
// A moment at which the game asks for an offer. It remembers that one of its kind was granted.
class LocalOfferBase : public engine::Living {
 public:
  LocalOfferBase(EnumGrandOfferType type, const char* key) : enumGrandOfferType(type), wasGranted(key) {}
  virtual ~LocalOfferBase() = default;
  void ChangeFlagState(EnumGrandOfferType offerType);
  bool CheckOnAddedOffer() const { return *wasGranted; }

 protected:
  const EnumGrandOfferType enumGrandOfferType;

 private:
  PlayerRecord<bool> wasGranted;
};
using LocalOffers = std::vector<std::unique_ptr<LocalOfferBase>>;
LocalOffers MakeLocalOffers();
}
