/*
 * Turns the experiment's list of names into dialogs and gives them to the popup queue, either one
 * by one or together in the way that closes the current popup. Both ways post the same
 * notification afterwards, even when the list gave no dialog. Removal goes by type, so a new kind
 * of dialog belongs in the builder and in the removal list.
 */
#include "store/ui/StoreDismissBehaviourController.hpp"

#include "ads/FreeStoreAfterStoreCloseManager.hpp"
#include "app/NotificationManager.hpp"
#include "cloud/variables/Experiments.hpp"
#include "offers/TimedSpecialOfferPopup.hpp"
#include "store/club/ClubPopups.hpp"

namespace cribbage {
static PopupManager::Entries FollowUps() {
  PopupManager::Entries popups;
  // The popups keep the order of the names; an unknown name adds nothing.
  for (auto& name : AB_StoreDismissPromoOrder::GetVariable()) {
    if (name == "Offer") popups.push_back(New<SpecialOfferAfterStoreDialog>());
    if (name == "Free") popups.push_back(New<FreeStoreAfterStoreCloseManager>());
    if (name == "Club") popups.push_back(New<SubscriptionAfterStoreDialogueController>());
  }
  return popups;
}

void StoreDismissBehaviourController::ShowStoreDismissBehaviourDialogs() {
  for (auto& popup : FollowUps()) PopupManager::ShowPopup(popup, true);
  NotificationManager::PostNotification(StoreDismissOffersShowed);
}
void StoreDismissBehaviourController::ShowDismissDialogsWithCloseCurrent() {
  PopupManager::ForceAddPopupsWithCloseCurrent(FollowUps(), true);
  NotificationManager::PostNotification(StoreDismissOffersShowed);
}
void StoreDismissBehaviourController::RemoveDismissBehavioursPopupsFromQueue() {
  PopupManager::RemovePopupsFromQueueByType({typeid(SpecialOfferAfterStoreDialog),
                                             typeid(FreeStoreAfterStoreCloseManager),
                                             typeid(SubscriptionAfterStoreDialogueController)});
}
}
