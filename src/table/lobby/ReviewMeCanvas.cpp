#include "table/lobby/ReviewMeCanvas.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/utils/Extensions.hpp"

namespace cribbage {
REGISTER(ReviewMeCanvas)
SCREEN(review, "asks for a rating") { ReviewMeCanvas::Show({}); }

ReviewMeCanvas& ReviewMeCanvas::Show(Handler handler) {
  auto& dialog = *LoadView<ReviewMeCanvas>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::ReviewMeCanvas);
  dialog.handler = std::move(handler);
  return dialog;
}

void ReviewMeCanvas::FirstFrame() {
  greetingsPanel->SetActive(true);
  fun->clicked = [this] { UserIsHavingFun(); };
  noFun->clicked = [this] { UserIsHating(); };
  rate->clicked = [this] { ReviewGame(); };
  later->clicked = [this] { ReviewLater(); };
  survey->clicked = [this] { ShowSurvey(); };
  noSurvey->clicked = [this] { DeclinedSurvey(); };
}

void ReviewMeCanvas::UserIsHavingFun() {
  greetingsPanel->SetActive(false);
  reviewRequestPanel->SetActive(true);
}
void ReviewMeCanvas::UserIsHating() {
  greetingsPanel->SetActive(false);
  surveyRequestPanel->SetActive(true);
}

void ReviewMeCanvas::Tell(ReviewResult result) { EventExtensions::SafeInvoke(std::exchange(handler, {}), result); }
void ReviewMeCanvas::Answer(ReviewResult result) {
  const Ref<ReviewMeCanvas> self(*this);
  Tell(result);
  NotificationManager::PostNotification(Notifications::CheckHint);
  if (self) Dismiss();
}
}
