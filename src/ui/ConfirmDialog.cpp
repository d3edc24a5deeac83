#include "ui/ConfirmDialog.hpp"

namespace cribbage {
REGISTER(ConfirmDialog)

ConfirmDialog& ConfirmDialog::Show(std::function<void(bool)> handler) {
  auto& dialog = *LoadView<ConfirmDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::ConfirmDialog);
  dialog.completionHandler = std::move(handler);
  return dialog;
}

void ConfirmDialog::FirstFrame() {
  confirm->clicked = [this] { Reset(); };
  cancel->clicked = [this] { Dismiss(); };
}
void ConfirmDialog::Reset() { Answer(true); }
void ConfirmDialog::Dismiss() { Answer(false); }

void ConfirmDialog::Answer(bool confirmed) {
  const Ref<ConfirmDialog> self(*this);
  if (const auto handler = std::exchange(completionHandler, {})) Guarded("answer", [&] { handler(confirmed); });
  if (self) PresentableCanvas::Dismiss();
}
}
