#include "debug/TabPanel.hpp"

#include "debug/DebugConsole.hpp"

namespace cribbage {
void BindKeys(Component& owner) {
  engine::FieldList fields(&owner);
  owner.ListFields(fields);
  for (auto* key : owner.Owner().GetAllInChildren<Tap>(true))
    if (const auto* operation = fields.Find(key->Owner().name, engine::Field::Operation))
      key->clicked = [name = key->Owner().name, call = operation->call] { Guarded(name.c_str(), call); };
}

void TabPanel::Created() { BindKeys(*this); }

Button& TabPanel::AddKey(Object& to, const std::string& text, std::function<void()> call, const std::string& view) {
  auto& key = engine::Make<Button>(view, to);
  key.SetText(text);
  key.clicked = [text, call = std::move(call)] { Guarded(text.c_str(), call); };
  return key;
}

void TabPanel::CloseConsole() {
  if (auto* console = Owner().GetInParents<DebugConsole>()) console->Dismiss();
}
}
