#pragma once
#include "engine/widgets.hpp"

namespace engine {
// One line of text to type. The child `Text` shows it, `Hint` shows while it is empty.
class TextField : public Component, public Typist {
 public:
  int limit = 0;  // letters; 0: any number
  bool hidden = false, interactable = true;
  Ref<Label> shown, hint;
  FIELDS(Component, limit, hidden, interactable, shown, Optional(hint))

  const std::string& Text() const { return text; }
  void SetText(const std::string& to);
  // Asked for every letter that is typed: the text so far, the place in it and the letter; answers what to put in,
  // 0 for nothing.
  std::function<char32_t(const std::string& text, size_t at, char32_t letter)> validate;
  Signal<const std::string&> changed, submitted;
  void Focus() { TheInput().Focus(*this); }

  bool Solid() const override { return true; }
  bool Pointer(const PointerEvent& event) override;
  void Draw(Painter& painter, Vec size) override;
  void Type(const std::string& typed) override;
  void Press(Key key) override;

 protected:
  void Created() override;
  void Disabled() override;

 private:
  void Put(std::string to, size_t at);
  std::string text;
  size_t caret = 0;  // in bytes
};

// Shows the chosen one of its options; a tap opens the child `List`, which takes a row of the view `item` for each.
class DropDown : public Tap {
 public:
  std::vector<std::string> options;
  int chosen = 0;
  View item;
  Ref<Label> label;
  Ref<Object> list;
  FIELDS(Tap, options, chosen, item, label, list)
  Signal<int> changed;
  void SetOptions(std::vector<std::string> to, int nowChosen = 0);
  void Choose(int index);
  void Open();
  void Close();
  bool Pointer(const PointerEvent& event) override;

 protected:
  void Created() override;

 private:
  Subscription elsewhere;  // a finger that goes down there closes the list
};
}
