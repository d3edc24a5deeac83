#include "ui/ConfirmDialog.hpp"

#include "app/assets/AssetIds.hpp"
#include "app/utils/Extensions.hpp"

namespace cribbage {
REGISTER(ConfirmDialog)

ConfirmDialog& ConfirmDialog::Show(std::function<void(bool)> handler) {
  auto& dialog = *LoadView<ConfirmDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::ConfirmDialog);
  dialog.handler = std::move(handler);
  return dialog;
}

void ConfirmDialog::FirstFrame() {
  confirm->clicked = [this] { Reset(); };
  cancel->clicked = [this] { Dismiss(); };
}
void ConfirmDialog::Reset() { Answer(true); }
void ConfirmDialog::Dismiss() { Answer(false); }

void ConfirmDialog::Tell(bool confirmed) { EventExtensions::SafeInvoke(std::exchange(handler, {}), confirmed); }
void ConfirmDialog::Answer(bool confirmed) {
  const Ref<ConfirmDialog> self(*this);
  Tell(confirmed);
  if (self) PresentableCanvas::Dismiss();
}
}
