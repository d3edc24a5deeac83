#pragma once
#include "engine/world.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// A page of the console, open by itself. Its keys are pressed where they are, also those that one has to scroll to.
class Page {
 public:
  explicit Page(const std::string& view) : canvas(engine::TheWorld().Add("Page")) {
    canvas->Add<Canvas>();
    canvas->place = {.low = {0, 0}, .high = {1, 1}};
    engine::Make(view, *canvas);
    engine::TheWorld().Step(.01);
  }
  ~Page() {
    if (canvas) canvas->Destroy();
  }
  Object& Find(const std::string& path) const {
    if (auto* found = canvas->Find(path)) return *found;
    throw std::runtime_error("the page has no " + path);
  }
  void Press(const std::string& key) const {
    Find(key).Get<Tap>()->Click();
    engine::TheWorld().Step(.01);
  }
  std::string Text(const std::string& label) const { return Find(label).Get<Label>()->text; }
  void Type(const std::string& value, const std::string& text) const {
    Find(value).GetInChildren<TextField>()->SetText(text);
  }

 private:
  const Ref<Object> canvas;
};
}
