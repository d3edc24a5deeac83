#include "debug/DebugInputField.hpp"

#include <charconv>

namespace cribbage {
REGISTER(DebugInputField)

void DebugInputField::Setup(std::function<std::string()> get, std::function<void(const std::string&)> change) {
  getter = std::move(get), changeCallback = std::move(change);
  SetText(getter());
}

int DebugInputField::Number() const {
  const std::string& text = Text();
  int number = 0;
  const auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || rest != text.data() + text.size())
    throw std::invalid_argument(fmt::format("'{}' is no number", text));
  return number;
}

// The edit ends with the enter key, or with a tap elsewhere.
void DebugInputField::Frame() {
  const bool types = engine::TheInput().HasFocus(*inputField);
  if (std::exchange(isTyping, types) && !types) EndEdit();
}
void DebugInputField::EndEdit() {
  if (!changeCallback) return;
  Guarded(Owner().name.c_str(), [this] { changeCallback(std::string(Text())); });
  SetText(getter());
}
}
