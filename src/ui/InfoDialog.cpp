#include "ui/InfoDialog.hpp"

#include "app/AnalyticsSystem.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/utils/Extensions.hpp"

namespace cribbage {
REGISTER(InfoDialog)

InfoDialog& InfoDialog::Show(std::string title, std::string message, OptionalButton primaryBtn,
                             OptionalButton secondaryBtn) {
  auto& dialog = *LoadView<InfoDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::InfoDialogNew);
  dialog._title = std::move(title);
  dialog._message = std::move(message);
  dialog._primaryBtnDef = std::move(primaryBtn);
  dialog._secondaryBtnDef = std::move(secondaryBtn);
  return dialog;
}
InfoDialog& InfoDialog::ShowAs(const std::string& view, std::string title, std::string message,
                               OptionalButton primaryBtn, OptionalButton secondaryBtn) {
  auto& dialog = engine::Open<InfoDialog>(view);
  dialog._title = std::move(title);
  dialog._message = std::move(message);
  dialog._primaryBtnDef = std::move(primaryBtn);
  dialog._secondaryBtnDef = std::move(secondaryBtn);
  return dialog;
}
InfoDialog& InfoDialog::ShowLegacy(std::string title, std::string message, Handler handler) {
  return Show(std::move(title), std::move(message), ButtonDefinition{"OK", std::move(handler)});
}
void InfoDialog::ShowPurchaseInProgress(Handler handler) {
  ShowLegacy("Processing", "Your transaction is processing. Please check back later", std::move(handler));
}
void InfoDialog::ShowFeatureOffline(const std::string& source, const std::string& error, Handler handler) {
  AnalyticsSystem::LogOfflineDialog(source, error);
  ShowLegacy("Offline",
             "This feature is unavailable while offline. Please check your internet connection or try again.",
             std::move(handler));
}

void InfoDialog::FirstFrame() {
  messageLabel->text = _message;
  if (titleLabel) titleLabel->text = _title;
  SetUp(*primaryBtn, *primaryBtnLabel, _primaryBtnDef);
  SetUp(*secondaryBtn, *secondaryBtnLabel, _secondaryBtnDef);
  primaryBtn->back = answersBack && _primaryBtnDef && (!_secondaryBtnDef || !_primaryBtnDef->Action);
  secondaryBtn->back = answersBack && !primaryBtn->back;
  if (spacer) spacer->SetActive(_primaryBtnDef && _secondaryBtnDef);
}

void InfoDialog::SetUp(Button& button, Label& label, const OptionalButton& definition) {
  button.Owner().SetActive(definition.has_value());
  if (!definition) return;
  label.text = definition->Title;
  button.clicked = [this, action = definition->Action] {
    const Ref<InfoDialog> self(*this);
    EventExtensions::SafeInvoke(action);
    if (self) Dismiss();
  };
}

void InfoDialog::Sample() {
  _title = "Processing";
  _message = "Your transaction is processing. Please check back later";
  _primaryBtnDef = {"Try again", {}};
  _secondaryBtnDef = {"Later", {}};
}
}
