#include "ui/HowToPlayBase.hpp"

#include "app/SoundManager.hpp"
#include "app/utils/Extensions.hpp"

namespace cribbage {
REGISTER(HowToPlayBase)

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
  if (std::exchange(isClosing, true)) return;  // an eager finger taps twice
  EventExtensions::SafeInvoke(completionHandler);
  Close();
}
}
