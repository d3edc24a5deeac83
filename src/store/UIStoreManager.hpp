#pragma once
#include "ui/PopupManager.hpp"

namespace cribbage {
class PresentableStore;

// The way to the stores, also through the queue of popups. Each handler hears once that its store is closed.
class UIStoreManager : public IUIPopup {
 public:
  using Handler = std::function<void()>;
  static Ptr<UIStoreManager> ShowMainStore(Handler handler = {});
  static Ptr<UIStoreManager> ShowQuickStore(std::string_view trigger, const std::string& message, Handler handler = {});
  static void ShowMainStoreCanvas(Handler handler);
  static void ShowQuickStoreCanvas(const std::string& trigger, const std::string& message, Handler handler);
  static void ShowMissingCoins(const std::string& trigger, int64_t missing, Handler handler = {});

  int GetPriority() const override { return 0; }
  void Initialize(IUIPopupManager&) override {}
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override;
  bool StaysOpen() const override { return true; }

  static inline engine::Ref<PresentableStore> storeCanvas;  // the one opened last

 private:
  Handler storeCompletionCallback;
  std::string quickStoreMessage, quickStoretTrigger;
  bool isMainStore = true;
};
}
