#pragma once
#include "engine/dialog.hpp"
#include "engine/widgets.hpp"

namespace trial {
using namespace engine;

class SampleDialog : public Dialog<bool> {
 public:
  struct Options {
    std::string title, message, yes = "Yes", no = "No";
  };
  void Show(const Options& options);
  FIELDS(Dialog, title, message, yes, no)

 protected:
  void Created() override;

 private:
  Ref<Label> title, message;
  Ref<Button> yes, no;
};
}
