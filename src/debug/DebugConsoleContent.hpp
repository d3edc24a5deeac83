#pragma once
#include "debug/DebugListener.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// The program's log in the label beside it, put together once a frame.
class DebugConsoleContent : public Component {
 public:
  int newest = 0;  // lines, each cut to one; 0: all of them, whole
  FIELDS(Component, newest)
  std::function<bool(const DebugListener::Statement&)> filter;
  void HandleNewEntry() { changed = true; }

 protected:
  void FirstFrame() override;
  void Frame() override;

 private:
  std::string Whole() const;
  std::string Newest() const;
  Ref<Label> consoleText;
  Subscription entries;
  bool changed = true, readsOn = true;
};
}
