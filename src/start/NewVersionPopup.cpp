#include "start/NewVersionPopup.hpp"

#include "app/SystemInfoManager.hpp"
#include "engine/preferences.hpp"
#include "services/browser.hpp"

namespace cribbage {
REGISTER(NewVersionPopup)

void NewVersionPopup::Show(const NewVersionPopupData& popupData, std::function<void()> closed) {
  onPopupClosed = std::move(closed);
  recommendVersion = popupData.RecommendVersion;
  continueBtn->clicked = [this] { Continue(); };
  upgradeBtn->clicked = [this] { GoToStore(); };
  continueBtn->Owner().SetActive(popupData.IsOverMinimal && !popupData.IsOverRecommend);
  closeBtn->Owner().SetActive(false);
  window->SetActive(true);
}

void NewVersionPopup::Continue() {
  engine::Preferences::Set(SAVED_VERSION_KEY, recommendVersion);
  const auto tell = std::exchange(onPopupClosed, {});
  Owner().Destroy();
  if (tell) tell();
}
void NewVersionPopup::GoToStore() {
  services::OpenAddress("market://details?id=" + SystemInfoManager::BundleIdentifier());
}
}
