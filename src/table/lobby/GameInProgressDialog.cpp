#include "table/lobby/GameInProgressDialog.hpp"

#include "app/utils/Extensions.hpp"

namespace cribbage {
REGISTER(GameInProgressDialog)

GameInProgressDialog& GameInProgressDialog::Show(std::function<void(Result)> handler) {
  auto& dialog =
      *LoadView<GameInProgressDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::GameInProgressDialog);
  dialog.completionHandler = std::move(handler);
  return dialog;
}
void GameInProgressDialog::FirstFrame() {
  start->clicked = [this] { UserSelectedStart(); };
  cancel->clicked = [this] { UserSelectedCancel(); };
}
void GameInProgressDialog::Answer(Result result) {
  const Ref<GameInProgressDialog> self(*this);
  EventExtensions::SafeInvoke(std::exchange(completionHandler, {}), result);
  if (self) Dismiss();
}
}
