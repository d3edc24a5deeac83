#include "ui/HowToPlayBase.hpp"

#include "app/SoundManager.hpp"
#include "app/utils/Extensions.hpp"

namespace cribbage {
REGISTER(HowToPlayBase)

void HowToPlayBase::ListFields(engine::FieldList& fields) {
  static const std::vector<std::string> names{"done", "trig-show", "trig-dissmis"};
  PresentableCanvas::ListFields(fields);
  fields.Add(names, Optional(done), show, dismiss);
}

void HowToPlayBase::FirstFrame() {
  if (done) done->clicked = [this] { CloseDialog(); };
  SoundManager::PlaySound("dialogOpen");
  show.Set();
}
void HowToPlayBase::Close() {
  SoundManager::PlaySound("dialogClose");
  dismiss.Set();
}
void HowToPlayBase::CloseDialog() {
  EventExtensions::SafeInvoke(completionHandler);
  Close();
}
}
