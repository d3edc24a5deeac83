#include "store/club/ClubPopups.hpp"

#include "store/StoreManager.hpp"
#include "store/club/ClubSubscriptionManager.hpp"

namespace cribbage {
using Club = ClubSubscriptionManager;
using Invitation = SubscriptionMainDialogueController;

void Invitation::Initialize(IUIPopupManager& manager) {
  // Nobody wants to hear that he can't buy now what he hasn't asked for.
  const bool isPossible =
      StoreManager::IsStoreAvailable() && !Club::CheckForActiveSale() && !Club::IsOfferSaleRequestSend;
  if (isPossible && IsDue()) manager.SetPopupWaitList(this);
}
bool Invitation::IsDue() const { return Club::IsSubscriptionsActivated() && !Club::IsDialogueAlreadyShown(); }
std::optional<WaitForDialogResult> Invitation::ShowPopup() {
  if (!Club::IsSubscriptionsActivated()) return {};
  const WaitForDialogResult wait;
  Club::ShowSubscriptionDialogue([wait] { wait.Complete(); }, {});
  return wait;
}
void Invitation::ClosePopup() {
  if (auto* impl = Club::GetSubscriptionImpl()) impl->CloseDialog();
}
bool SubscriptionAfterStoreDialogueController::IsDue() const {
  return Club::IsSubscriptionsActivated() && Club::SubscriptionPromoActive();
}

bool ResubscriptionDialogController::IsDue() const {
  const auto* impl = Club::GetSubscriptionImpl();
  return impl && impl->IsSubscriptionExpired() && impl->WasResubscribeSale();
}
std::optional<WaitForDialogResult> ResubscriptionDialogController::ShowPopup() {
  auto* impl = Club::GetSubscriptionImpl();
  if (!impl) return {};
  const WaitForDialogResult wait;
  impl->ShowResubscribeOffer({}, [wait] { wait.Complete(); });
  return wait;
}
}
