#include "ui/GameInProgressDialog.hpp"

#include "app/assets/AssetIds.hpp"

namespace cribbage {
REGISTER(GameInProgressDialog)

GameInProgressDialog& GameInProgressDialog::Show(std::function<void(Result)> handler) {
  auto& dialog =
      *LoadView<GameInProgressDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::GameInProgressDialog);
  dialog.handler = [handler = std::move(handler)](bool confirmed) {
    if (handler) handler(confirmed ? Result::Start : Result::Cancel);
  };
  return dialog;
}
}
