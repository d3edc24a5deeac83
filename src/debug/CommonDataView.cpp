/*
 * Shows a text in a view that is loaded on demand. Show stores the text before loading, because
 * FirstFrame fills the label from it.
 */
#include "debug/CommonDataView.hpp"

#include "app/assets/AssetIds.hpp"
#include "debug/LogText.hpp"

namespace cribbage {
REGISTER(CommonDataView)

void CommonDataView::Show(const std::string& textDataJson) {
  textData = textDataJson;
  LoadView<CommonDataView>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::CommonDataView);
}
void CommonDataView::FirstFrame() {
  text->text = ShownLog(textData);
  close->clicked = [this] { Dismiss(); };
}
}
