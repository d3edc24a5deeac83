#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
struct NewVersionPopupData {
  bool IsOverRecommend = false, IsOverMinimal = false;
  std::string RecommendVersion;
};

// Offers the update; below the smallest version there is no way past it. It comes before the texts are loaded, so
// its words stand in its template.
class NewVersionPopup : public PresentableCanvas {
 public:
  static constexpr auto SAVED_VERSION_KEY = "DontRemind";
  void Show(const NewVersionPopupData& popupData, std::function<void()> onPopupClosed);

 private:
  void Continue();
  void GoToStore();
  void Sample() override { Show({false, true, "2.0"}, {}); }
  Ref<Object> window;
  Ref<Button> continueBtn, upgradeBtn, closeBtn;
  FIELDS(PresentableCanvas, window, continueBtn, upgradeBtn, closeBtn)
  std::function<void()> onPopupClosed;
  std::string recommendVersion;
};
}
