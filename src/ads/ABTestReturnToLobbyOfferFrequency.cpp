#include "ads/ABTestReturnToLobbyOfferFrequency.hpp"

#include "ads/RVOfferController.hpp"
#include "cloud/sdk/ZentoCloudSDKManager.hpp"

namespace cribbage {
using Frequency = ABTestReturnToLobbyOfferFrequency;
static RVOfferController* controller = nullptr;

Frequency::ABTestReturnToLobbyOfferFrequency() = default;
Frequency::~ABTestReturnToLobbyOfferFrequency() = default;

// The rules stay as they are once the first update after the start has come.
engine::Task<> Frequency::Initialize() {
  _rvOfferController = std::make_unique<RVOfferController>();
  controller = _rvOfferController.get();
  UserLoginHandler();
  if (auto* cloud = ZentoCloudSDKManager::SharedManager())
    firstUpdate = cloud->ConfigurationService.OnVariablesUpdated.Subscribe([this] {
      firstUpdate.Drop();
      UserLoginHandler();
    });
  return engine::Finished();
}
void Frequency::UserLoginHandler() { _rvOfferController->InitOfferConfig(RVOfferConfig::Read()); }

bool Frequency::CanShowOffer() {
  return controller && (controller->IsApplicationStartTriggered() || controller->IsAfterGameToLobbyTriggered());
}
void Frequency::ShowOffer() {
  if (controller) controller->ShowOffer();
}
void Frequency::AcceptSuccess() {
  if (controller) controller->AcceptSuccess();
}
void Frequency::AcceptDecline() {
  if (controller) controller->AcceptDecline();
}
}
