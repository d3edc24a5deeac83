#pragma once
#include "engine/machine.hpp"
#include "engine/template.hpp"

namespace engine {
// Opens, is answered once, closes by its own animation (DialogFrame.view) and then tells whoever waits:
//   if (co_await Ask<ConfirmDialog>({.title = "Leave?"})) ...
// Torn down without an answer it cancels, so that nobody waits for ever.
template <class A>
class Dialog : public Component {
 public:
  using Answer = A;
  FIELDS(Component, close, Ends(&Dialog::Closed))
  void Finish(A value) {
    if (std::exchange(answered, true)) return;
    answer = std::move(value);
    ActiveAndEnabled() ? close.Set() : Closed();
  }
  Task<A> Result() const { return result.Get(); }

 protected:
  void Disabled() override {
    if (answered) Closed();  // hidden while it closes, it would never end
  }
  void Destroyed() override {
    if (answered) result.Set(answer);
  }

 private:
  void Closed() {
    Owner().Destroy();
    if (answered) result.Set(answer);
  }
  Trigger close;
  A answer{};
  bool answered = false;
  Completion<A> result;
};

template <class D>
Task<typename D::Answer> Ask(typename D::Options options) {
  D& dialog = Open<D>();
  dialog.Show(std::move(options));
  return dialog.Result();
}
}
