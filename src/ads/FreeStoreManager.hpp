#pragma once
#include "ui/DialogPopup.hpp"

namespace cribbage {
class ActivePerk;
class BaseFreeStoreCanvas;

// The store on the house, in the queue of popups: it opens by itself in every third session, and whenever asked for.
class FreeStoreManager : public DialogPopup {
 public:
  static bool FreeStoreEnabled();
  // For the queue: PopupManager::ShowPopup(FreeStoreManager::ShowFreeStore()).
  static Ptr<FreeStoreManager> ShowFreeStore();
  static void Show(std::function<void()> handler, bool force);  // at once; the handler is told when it has closed
  static int64_t LastSessionDisplayed();                        // 0: never
  static Ptr<ActivePerk> XpBonusPerk();                         // null while there is none

  virtual bool ShouldPopup() const;
  int GetPriority() const override { return 10; }
  bool isCallFromButton = false;

 protected:
  bool IsDue() override { return ShouldPopup(); }
  PresentableCanvas* Open() override;

 private:
  static BaseFreeStoreCanvas* LoadStorePrefab();
};
}
