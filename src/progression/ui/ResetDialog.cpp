#include "progression/ui/ResetDialog.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/Singletons.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "progression/social/FacebookManager.hpp"
#include "ui/ConfirmDialog.hpp"
#include "ui/DialogPopup.hpp"
#include "ui/ErrorCanvas.hpp"

namespace cribbage {
REGISTER(ResetDialog)
SCREEN(reset, "the login with the social network holds no longer") { ResetDialog::Show({}); }

ResetDialog* ResetDialog::Show(Handler handler) {
  auto* dialog = LoadView<ResetDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::ResetDialog);
  if (dialog) dialog->chosen = std::move(handler);
  return dialog;
}
namespace {
class ResetPopup : public DialogPopup {
 public:
  explicit ResetPopup(ResetDialog::Handler handler) : handler(std::move(handler)) {}
  int GetPriority() const override { return 8; }

 private:
  PresentableCanvas* Open() override { return ResetDialog::Show(handler); }
  const ResetDialog::Handler handler;
};
engine::Routine ComeUpInLobby(ResetDialog::Handler handler) {
  co_await engine::Until([] { return AppController::State() == ApplicationState::MainMenu; });
  PopupManager::ShowPopup(New<ResetPopup>(std::move(handler)));
}
}
void ResetDialog::ShowInLobby(Handler handler) {
  CoroutineHelper::Instance().StartRoutine(ComeUpInLobby(std::move(handler)));
}

void ResetDialog::Created() {
  PresentableCanvas::Created();
  reset->clicked = [this] { Reset(); };
  tryAgain->clicked = [this] { TryAgain(); };
}
void ResetDialog::Dismiss(bool success) {
  const Ref self(*this);
  if (const auto handler = std::exchange(chosen, {})) Guarded("reset", [&] { handler(success); });
  if (self) Dismiss();
}
void ResetDialog::Reset() {
  auto& question = ConfirmDialog::Show([self = Ref(*this)](bool confirmed) {
    if (!confirmed || !self) return;
    AnalyticsManager::Health_FB_Login_InvalidTokenDialog("Reset");
    self->Dismiss(true);
  });
  question.message->text = "This device begins anew. Your account comes back with the next Facebook login.";
}
void ResetDialog::TryAgain() {
  AnalyticsManager::Health_FB_Login_InvalidTokenDialog("TryAgain");
  canvasGroup->interactable = false;  // one login for one tap
  FacebookManager::ShowLoginUI([self = Ref(*this)](const FacebookSigninResult& result) {
    AnalyticsManager::Health_FB_Login_InvalidTokenDialog_Retry(result.IsCancelled ? "Cancelled"
                                                               : result.error     ? std::to_string(result.error->code)
                                                                                  : "Success");
    if (result.IsError()) ErrorCanvas::Show(result.ErrorMessage());
    if (!self) return;
    self->canvasGroup->interactable = true;
    if (result.IsSuccess()) self->Dismiss(false);
  });
}
}
