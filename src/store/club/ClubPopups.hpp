#pragma once
#include "ui/PopupManager.hpp"

// The club's entries of the popup queue.
namespace cribbage {
// The invitation, once.
class SubscriptionMainDialogueController : public IUIPopup {
 public:
  int GetPriority() const override { return 10; }
  void Initialize(IUIPopupManager& manager) override;
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override;

 protected:
  virtual bool IsDue() const;
};
class SubscriptionAfterStoreDialogueController : public SubscriptionMainDialogueController {
 public:
  int GetPriority() const override { return 13; }

 protected:
  bool IsDue() const override;
};

// For whom the club has ended.
class ResubscriptionDialogController : public SubscriptionMainDialogueController {
 public:
  std::optional<WaitForDialogResult> ShowPopup() override;

 protected:
  bool IsDue() const override;
};
}
