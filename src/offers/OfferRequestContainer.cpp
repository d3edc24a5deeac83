#include "offers/OfferRequestContainer.hpp"

#include "app/NetCheckerManager.hpp"
#include "app/PlayerRecord.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/guid.hpp"
#include "engine/only_while.hpp"

namespace cribbage {
using Queue = std::vector<OfferRequestData>;
static PlayerRecord<Queue> offerRequestQueue{"offerRequestQueue"};

const Queue& OfferRequestContainer::GetOfferRequestQueue() { return *offerRequestQueue; }
void OfferRequestContainer::SetRequestQueue(const RevampedInstanceCustomData& instanceCustomData,
                                            const std::string& offerId, bool isSpecific) {
  OfferRequestData request{instanceCustomData, offerId, base::NewGuid(), isSpecific};
  offerRequestQueue.Change([&](Queue& queue) { queue.push_back(request); });
  ServiceLogCommand::Instance().AddLog("SetRequestQueue ", ToJson(*offerRequestQueue));
  SendRequest();
}
void OfferRequestContainer::SendRequest() {
  if (isSending || offerRequestQueue->empty()) return;
  isSending = true;
  NetCheckerManager::CheckNetUpdateWithCallback(engine::OnlyWhile(*this, [this](bool online) {
    ServiceLogCommand::Instance().AddLog("CheckNetUpdateWithCallback ", online);
    if (!online) return SendLater();
    if (offerRequestQueue->empty()) return void(isSending = false);  // another player has come
    SendRequest(offerRequestQueue->back());
  }));
}
void OfferRequestContainer::SendRequest(const OfferRequestData& request) {
  const auto answered = engine::OnlyWhile(
      *this, [this](auto& request, auto& offers, auto& error) { OfferRequestCallback(request, offers, error); });
  if (request.isSpecific)
    PlayFabManager::GrantSpecificOfferCommand(request, answered);
  else
    PlayFabManager::GrantGenericOfferCommand(request, answered);
}
void OfferRequestContainer::SendLater() {
  constexpr double timeDelayForNextRequest = 30;
  StartRoutine([](OfferRequestContainer* self) -> engine::Routine {
    co_await engine::RealSeconds(timeDelayForNextRequest);
    self->isSending = false;
    self->SendRequest();
  }(this));
}

void OfferRequestContainer::OfferRequestCallback(const OfferRequestData& request, const Json& offers,
                                                 const std::string& error) {
  // Nobody has refused it yet.
  if (error == "NotLoggedInError" || error == "CloudScriptHTTPRequestError") return SendLater();
  if (error.empty()) granted(offers);
  if (error.empty() || !CheckForFailRequest(request))
    offerRequestQueue.Change(
        [&](Queue& queue) { std::erase_if(queue, [&](auto& one) { return one.id == request.id; }); });
  isSending = false;
  SendRequest();
}
bool OfferRequestContainer::CheckForFailRequest(const OfferRequestData& request) {
  constexpr int failAttemptCount = 5;
  bool isKept = false;
  offerRequestQueue.Change([&](Queue& queue) {
    for (auto& one : queue)
      if (one.id == request.id) isKept = one.failures++ < failAttemptCount;
  });
  return isKept;
}
}
