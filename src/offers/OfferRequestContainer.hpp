#pragma once
#include "app/records/CustomData.hpp"
#include "engine/living.hpp"
#include "engine/routine.hpp"

namespace cribbage {
struct OfferRequestData;

// Offers that the game has asked for and not got yet. The newest goes first, one at a time, until it is answered.
class OfferRequestContainer : public engine::Living, public engine::RoutineOwner {
 public:
  using Granted = std::function<void(const Json& offers)>;
  explicit OfferRequestContainer(Granted granted) : granted(std::move(granted)) { SendRequest(); }
  void SetRequestQueue(const RevampedInstanceCustomData& instanceCustomData, const std::string& offerId,
                       bool isSpecific);
  void SendRequest();
  static const std::vector<OfferRequestData>& GetOfferRequestQueue();

 private:
  void SendRequest(const OfferRequestData& request);
  void OfferRequestCallback(const OfferRequestData& request, const Json& offers, const std::string& error);
  bool CheckForFailRequest(const OfferRequestData& request);
  void SendLater();
  Granted granted;
  bool isSending = false;
};
}
