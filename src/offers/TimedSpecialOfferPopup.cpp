#include "offers/TimedSpecialOfferPopup.hpp"

#include "offers/ActiveOfferProvider.hpp"
#include "offers/TimedSpecialOfferDialog.hpp"

namespace cribbage {
using Dialog = TimedSpecialOfferDialog;

void TimedSpecialOfferPopup::Initialize(IUIPopupManager& manager) {
  if (Dialog::TimeToShowOffersDialog() ? ActiveOfferProvider::HasAvailableOffers()
                                       : !ActiveOfferProvider::allAvailablePreviewOffers().empty())
    manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> TimedSpecialOfferPopup::ShowPopup() {
  const WaitForDialogResult wait;
  const auto over = [wait] { wait.Complete(); };
  singleOfferForShow ? Dialog::Show("DifficultyUnlock", singleOfferForShow, over)
                     : Dialog::ShowPopups("MainMenu", over);
  return wait;
}
void TimedSpecialOfferPopup::ClosePopup() { Dialog::CloseCurrent(); }

void SpecialOfferAfterStoreDialog::Initialize(IUIPopupManager& manager) {
  if (ActiveOfferProvider::HasAvailableOffers()) manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> SpecialOfferAfterStoreDialog::ShowPopup() {
  const WaitForDialogResult wait;
  Dialog::ShowPopups(Dialog::AFTER_SHOP_LOCATION, [wait] { wait.Complete(); });
  return wait;
}
}
