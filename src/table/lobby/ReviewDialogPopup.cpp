#include "table/lobby/ReviewDialogPopup.hpp"

#include "app/NetCheckerManager.hpp"
#include "engine/world.hpp"
#include "table/lobby/ReviewManager.hpp"
#include "table/lobby/ReviewMeCanvas.hpp"

namespace cribbage {
// Store and survey are elsewhere: offline an answer leads nowhere.
bool ReviewDialogPopup::IsDue() {
  return NetCheckerManager::InternetConnectonIsAvalible() && ReviewManager::ShouldShowReview();
}
// What held when it was queued may have changed since.
PresentableCanvas* ReviewDialogPopup::Open() {
  return ReviewManager::ShowReview({}) ? engine::TheWorld().FindFirst<ReviewMeCanvas>() : nullptr;
}
}
