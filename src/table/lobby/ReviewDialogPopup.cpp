#include "table/lobby/ReviewDialogPopup.hpp"

#include "engine/world.hpp"
#include "table/lobby/ReviewManager.hpp"
#include "table/lobby/ReviewMeCanvas.hpp"

namespace cribbage {
void ReviewDialogPopup::Initialize(IUIPopupManager& manager) {
  if (ReviewManager::ShouldShowReview()) manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> ReviewDialogPopup::ShowPopup() {
  // What held when it was queued may have changed since.
  if (!ReviewManager::ShowReview({})) return {};
  return WaitForDialogResult(*engine::TheWorld().FindFirst<ReviewMeCanvas>());  // its scene may end before an answer
}
}
