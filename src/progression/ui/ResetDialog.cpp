#include "progression/ui/ResetDialog.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/StartArguments.hpp"
#include "progression/social/FacebookManager.hpp"
#include "ui/ConfirmDialog.hpp"
#include "ui/ErrorCanvas.hpp"

namespace cribbage {
REGISTER(ResetDialog)
SCREEN(reset, "the login with the social network holds no longer") { ResetDialog::Show({}); }

ResetDialog* ResetDialog::Show(Handler handler) {
  auto* dialog = LoadView<ResetDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::ResetDialog);
  if (dialog) dialog->completionHandler = std::move(handler);
  return dialog;
}
void ResetDialog::Created() {
  PresentableCanvas::Created();
  reset->clicked = [this] { Reset(); };
  tryAgain->clicked = [this] { TryAgain(); };
}
void ResetDialog::Dismiss(bool success) {
  if (const auto handler = std::exchange(completionHandler, {})) handler(success);
  PresentableCanvas::Dismiss();
}
void ResetDialog::Reset() {
  ConfirmDialog::Show([self = Ref(*this)](bool confirmed) {
    if (!confirmed || !self) return;
    AnalyticsManager::Health_FB_Login_InvalidTokenDialog("Reset");
    self->Dismiss(true);
  });
}
void ResetDialog::TryAgain() {
  AnalyticsManager::Health_FB_Login_InvalidTokenDialog("TryAgain");
  FacebookManager::ShowLoginUI([self = Ref(*this)](const FacebookSigninResult& result) {
    AnalyticsManager::Health_FB_Login_InvalidTokenDialog_Retry(result.IsCancelled ? "Cancelled"
                                                               : result.error     ? std::to_string(result.error->code)
                                                                                  : "Success");
    if (result.IsError()) ErrorCanvas::Show(result.ErrorMessage());
    if (result.IsSuccess() && self) self->Dismiss(false);
  });
}
}
