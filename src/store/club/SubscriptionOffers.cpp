#include "store/club/SubscriptionOffers.hpp"

#include "ads/BannerInvoker.hpp"
#include "app/utils/Constants.hpp"
#include "app/utils/Extensions.hpp"
#include "app/utils/TextFormat.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/ABTestSubscriptions.hpp"
#include "cloud/variables/Experiments.hpp"
#include "store/StoreManager.hpp"
#include "store/club/ClubSubscriptionManager.hpp"
#include "store/club/TrueSubscription.hpp"
#include "store/ui/StoreDismissBehaviourController.hpp"
#include "ui/ErrorCanvas.hpp"
#include "ui/web/WebView.hpp"

namespace cribbage {
REGISTER(ClubBenefitSign)
REGISTER(SubscriptionManualOffer)
REGISTER(SubscriptionTrueOffer)
using Club = ClubSubscriptionManager;
using Level = Subscriptions::SubscriptionType;
using ClubUI = SubscriptionUIController;

void ClubBenefitSign::FirstFrame() {
  if (Club::BenefitControllerActivated()) Owner().SetActive(Club::CheckOnBenefitInSubscription(benefit));
}

void ClubDialog::FirstFrame() {
  for (auto* button : {&closeButton, &closeButton2})
    if (*button) (*button)->clicked = [this] { CloseDialog(); };
}

void SubscriptionOffer::FirstFrame() {
  ClubDialog::FirstFrame();
  subscribeButton->clicked = [this] { OnClickSubscribeButton(); };
  const bool isBasic = Club::playerSubscrType() == Level::Basic;
  intermediateTypePromo->SetActive(!isBasic);
  if (basicTypePromo) basicTypePromo->SetActive(isBasic);
  SetupView();
}
static std::string PriceText() {
  const auto* item = Club::TheCatalogItem();
  return item ? StoreManager::PriceText(item->ItemId) : "?";
}
static bool IsWeekly() { return Club::CatalogItemId().ends_with(".7"); }
static std::string PeriodText() {
  if (ABTestSubscriptions::IsTrueSubscriptions()) return IsWeekly() ? "week" : "month";
  const auto* item = Club::TheCatalogItem();
  constexpr std::chrono::days kUsual{30};
  const auto period = item ? std::chrono::floor<std::chrono::days>(SubscriptionUtils::UsagePeriod(*item)) : kUsual;
  return fmt::format("{} days", period.count());
}
void SubscriptionOffer::Fill(const Ref<Label>& label) {
  if (label) label->text = FormatText(label->text, {PriceText(), PeriodText()});
}
void SubscriptionOffer::FillTrial(const Ref<Label>& label) {
  if (label) label->text = FormatText(label->text, {"3", PriceText(), PeriodText()});
}
void SubscriptionOffer::SetupView() { Fill(priceTextLabel), Fill(period); }
void SubscriptionOffer::OnClickSubscribeButton() {
  subscribeButton->interactable = false;  // a second finger would pay once more
  EventExtensions::SafeInvoke(onClickSubscribe);
  StoreDismissBehaviourController::RemoveDismissBehavioursPopupsFromQueue();
  CloseDialog();
}

// At the table the banner makes room.
void SubscriptionManualOffer::FirstFrame() {
  SubscriptionOffer::FirstFrame();
  BannerInvoker::HideBanner();
}
void SubscriptionManualOffer::AnimatorDismiss() {
  BannerInvoker::TryShowBanner();
  Dismiss();
}

void SubscriptionTrueOffer::FirstFrame() {
  parentContent->scale *= Constants::IsLowAspectRatio() ? 1.3f : 1.11f;
  btnTerms->clicked = [] { WebView::Show(WebViewRequest::GetRequest(Constants::TermsLink())); };
  btnPrivacyPolicy->clicked = [] { WebView::Show(WebViewRequest::GetRequest(Constants::PrivacyPolicyLink())); };
  SubscriptionOffer::FirstFrame();
}
void SubscriptionTrueOffer::SetupView() {
  SubscriptionOffer::SetupView();
  const bool wasMember = PlayFabManager::GetFlag(TrueSubscription::keyIsFirstSub);
  textReSub->SetActive(wasMember);
  textFree1->SetActive(!wasMember), textFree2->Owner().SetActive(!wasMember);
  Fill(TOS_TextLabel);
  FillTrial(textFree2);
  titleTextLabel->text = FormatText(titleTextLabel->text, {IsWeekly() ? "7" : "30"});
  if (auto* label = subscribeButton->Owner().GetInChildren<Label>(); label && wasMember) label->text = "Join the club";
}

SubscriptionAssetName ClubUI::GetOfferPrefabPath() {
  return ABTestSubscriptions::IsTrueSubscriptions() ? SubscriptionAssetName::FullScreenTrueSubscriptionV2
                                                    : SubscriptionAssetName::FullScreenSubscriptionV2;
}
bool ClubUI::CanOffer(const ISubscriptionImpl& impl) {
  if (!StoreManager::IsStoreAvailable()) {
    ErrorCanvas::ShowOfflineConnection("Subscriptions", "offlines");
    return false;
  }
  return Club::playerSubscrType() != Level::Nope && impl.IsAnswered() && !impl.IsSubscribed() &&
         ABTestTutorialGameCount::IsTutorialGamesEnded();
}
SubscriptionOffer* ClubUI::OpenOffer(SubscriptionAssetName asset, std::function<void()> onClickSubscribe,
                                     std::function<void()> onComplete) {
  auto* offer = PresentableSceneObject::LoadView<SubscriptionOffer>(AssetTypeConfig::Subscription, asset);
  if (!offer) {
    EventExtensions::SafeInvoke(onComplete);
    return nullptr;
  }
  offer->onClickSubscribe = std::move(onClickSubscribe);
  offer->completionHandler = std::move(onComplete);
  return offer;
}
}
