#include "ui/ErrorCanvas.hpp"

#include "app/AnalyticsSystem.hpp"
#include "app/assets/AssetIds.hpp"

namespace cribbage {
REGISTER(ErrorCanvas)

ErrorCanvas& ErrorCanvas::Show(std::string message, std::function<void()> handler) {
  auto& dialog = *LoadView<ErrorCanvas>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::ErrorDialog);
  dialog.message = std::move(message);
  dialog.completionHandler = std::move(handler);
  return dialog;
}
ErrorCanvas& ErrorCanvas::ShowOfflineConnection(const std::string& source, const std::string& error,
                                                std::function<void()> handler) {
  AnalyticsSystem::LogOfflineDialog(source, error);
  return Show("The internet connection appears to be offline. Try again later.", std::move(handler));
}

void ErrorCanvas::Created() { SetDrawingOrder(kOrder); }
void ErrorCanvas::FirstFrame() {
  errorMessageLabel->text = message;
  close->clicked = [this] { Dismiss(); };
}
void ErrorCanvas::Dismiss() { DestroyAfterDismiss(); }
void ErrorCanvas::Sample() { message = "The internet connection appears to be offline. Try again later."; }
}
