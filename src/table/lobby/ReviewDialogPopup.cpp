#include "table/lobby/ReviewDialogPopup.hpp"

#include "app/NetCheckerManager.hpp"
#include "engine/world.hpp"
#include "table/lobby/ReviewManager.hpp"
#include "table/lobby/ReviewMeCanvas.hpp"

namespace cribbage {
// Store and survey are elsewhere: offline an answer leads nowhere.
void ReviewDialogPopup::Initialize(IUIPopupManager& manager) {
  if (NetCheckerManager::InternetConnectonIsAvalible() && ReviewManager::ShouldShowReview())
    manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> ReviewDialogPopup::ShowPopup() {
  // What held when it was queued may have changed since.
  if (!ReviewManager::ShowReview({})) return {};
  return WaitForDialogResult(*engine::TheWorld().FindFirst<ReviewMeCanvas>());  // its scene may end before an answer
}
}
