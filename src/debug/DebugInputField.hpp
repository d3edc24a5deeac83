#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// A value that can be typed over. Whatever was typed, it shows what counts afterwards.
class DebugInputField : public Component {
 public:
  void Setup(std::function<std::string()> getter, std::function<void(const std::string&)> changeCallback);
  const std::string& Text() const { return inputField->Text(); }
  void SetText(const std::string& text) { inputField->SetText(text); }
  int Number() const;  // what was typed; throws when it is none

  Ref<Label> title;
  Ref<TextField> inputField;
  FIELDS(Component, Optional(title), inputField)

 private:
  void Frame() override;
  void EndEdit();
  std::function<std::string()> getter;
  std::function<void(const std::string&)> changeCallback;
  bool isTyping = false;
};
}
