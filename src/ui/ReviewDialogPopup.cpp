#include "ui/ReviewDialogPopup.hpp"

#include "app/ReviewManager.hpp"

namespace cribbage {
void ReviewDialogPopup::Initialize(IUIPopupManager& manager) {
  if (ReviewManager::ShouldShowReview()) manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> ReviewDialogPopup::ShowPopup() {
  WaitForDialogResult result;
  // What held when it was queued may have changed since.
  if (!ReviewManager::ShowReview([result](bool) { result.Complete(); })) return {};
  return result;
}
}
