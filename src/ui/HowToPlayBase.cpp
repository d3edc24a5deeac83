#include "ui/HowToPlayBase.hpp"

#include "app/SoundManager.hpp"
#include "app/utils/Extensions.hpp"

namespace cribbage {
REGISTER(HowToPlayBase)

void HowToPlayBase::FirstFrame() {
  if (done)
    done->clicked = [this] {
      if (!std::exchange(isClosing, true)) CloseDialog();  // an eager finger taps twice
    };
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
