#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// A message with up to two buttons; each closes the dialog.
class InfoDialog : public PresentableCanvas {
 public:
  struct ButtonDefinition {
    std::string Title;
    std::function<void()> Action;
  };
  using OptionalButton = std::optional<ButtonDefinition>;
  using Handler = std::function<void()>;

  static InfoDialog& Show(std::string title, std::string message, OptionalButton primaryBtn,
                          OptionalButton secondaryBtn = {});
  static InfoDialog& ShowAs(const std::string& view, std::string title, std::string message, OptionalButton primaryBtn,
                            OptionalButton secondaryBtn = {});
  static InfoDialog& ShowLegacy(std::string title, std::string message, Handler handler = {});
  static void ShowPurchaseInProgress(Handler handler = {});
  static void ShowFeatureOffline(const std::string& source, const std::string& error, Handler handler = {});

  Ref<Label> titleLabel, messageLabel, primaryBtnLabel, secondaryBtnLabel;
  Ref<Button> primaryBtn, secondaryBtn;
  Ref<Object> spacer;
  bool answersBack = true;  // to the back key, with the button that does nothing
  FIELDS(PresentableCanvas, Optional(titleLabel), messageLabel, primaryBtn, primaryBtnLabel, secondaryBtn,
         secondaryBtnLabel, Optional(spacer), answersBack)

 protected:
  void FirstFrame() override;
  void Sample() override;

 private:
  void SetUp(Button& button, Label& label, const OptionalButton& definition);
  std::string _title, _message;
  OptionalButton _primaryBtnDef, _secondaryBtnDef;
};
}
