#include "store/club/SubscriptionMainDialogueView.hpp"

#include "app/logs/LogicLog.hpp"
#include "app/utils/Constants.hpp"
#include "cloud/variables/ABTestSubscriptions.hpp"
#include "store/PurchaseManager.hpp"
#include "ui/ErrorCanvas.hpp"
#include "ui/InfoDialog.hpp"
#include "ui/Overlays.hpp"
#include "ui/web/WebView.hpp"

namespace cribbage {
REGISTER(SubscriptionMainDialogueView)
using MainView = SubscriptionMainDialogueView;

// The one that renews itself has more to say.
void MainView::Show(Type type, Status status, const std::string& source, std::function<void()> onComplete) {
  const bool renews = ABTestSubscriptions::IsTrueSubscriptions();
  auto& view = engine::Open<MainView>(renews ? "FullScreenSubscription" : "FullScreenSubscriptionManual");
  view.type = type, view.status = status, view.source = source;
  view.completionHandler = std::move(onComplete);
}
static void Opens(const Ref<Tap>& button, const char* log, const std::string& address) {
  if (button)
    button->clicked = [=] {
      GamePlayLogCommand::Instance().AddLog(log);
      WebView::Show(WebViewRequest::GetRequest(address));
    };
}
void MainView::SetupView() {
  SubscriptionOffer::SetupView();
  Fill(small), FillTrial(textFree2);
  intermediateTypePromo->SetActive(type == Type::Intermediate);
  basicTypePromo->SetActive(type == Type::Basic);
  if (status != Status::Active) {
    if (trialStatusPromo) trialStatusPromo->SetActive(status == Status::Trial);
    if (inactiveStatusPromo) inactiveStatusPromo->SetActive(status == Status::Inactive);
    if (textFree2) textFree2->Owner().SetActive(status == Status::Trial);
  }
  Opens(privacyPolicyButton, "Subscription PrivacyPolicyPress", Constants::PrivacyPolicyLink());
  Opens(termsOfUseButton, "Subscription TermsOfServicePress", Constants::TermsLink());
}
void MainView::OnClickSubscribeButton() {
  LogInfo("[SubscriptionMainDialogueView][OnSubscribeButtonClickHandler] - Try to Subscribe");
  const auto overlay = ActivityOverlay::Show();
  const auto answered = [=, self = Ref(*this)](const PurchaseResult& result) {
    if (overlay) overlay->Dismiss();
    if (result.inProgress)
      InfoDialog::ShowPurchaseInProgress();
    else if (result.isError())
      ErrorCanvas::Show(result.ErrorMessage);
    else if (result.isSuccess() && self)
      self->CloseDialog();
  };
  PurchaseManager::MakeInAppPurchase(ABTestSubscriptions::LumoraSubscriptionBasicID(), source, "SubscriptionDialogue",
                                     answered);
}
}
