#include "trial/sampledialog.hpp"

namespace trial {
REGISTER(SampleDialog)

void SampleDialog::Created() {
  yes->clicked = [this] { Finish(true); };
  no->clicked = [this] { Finish(false); };
}

void SampleDialog::Show(const Options& options) {
  title->text = options.title;
  message->text = options.message;
  yes->SetText(options.yes);
  no->SetText(options.no);
}
}
