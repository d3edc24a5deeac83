#include "ads/BonusRewardOffer.hpp"

#include "ads/ABTestReturnToLobbyOfferFrequency.hpp"
#include "app/NotificationManager.hpp"

namespace cribbage {
// FIXME: there is no bonus reward yet.
void BonusRewardOffer::SetupOffer() {}
void BonusRewardOffer::CountFinishedGame() {
  NotificationManager::PostNotification(ABTestReturnToLobbyOfferFrequency::GameFinishEvent);
}
void BonusRewardOffer::GetNextBonusType() {}
void BonusRewardOffer::SetNextShowParametres() {}
bool BonusRewardOffer::CanShowView() { return false; }
bool BonusRewardOffer::Show(std::function<void()> callback) {
  if (callback) callback();
  return true;
}
bool BonusRewardPopup::IsDue() { return BonusRewardOffer::CanShowView(); }
PresentableCanvas* BonusRewardPopup::Open() { return nullptr; }
}
