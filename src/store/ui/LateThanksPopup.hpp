#pragma once
#include "ui/PopupManager.hpp"

namespace cribbage {
// The thanks for goods that came when nobody waited for them any more, such as those approved late. The lobby says it
// once, to whoever has bought them.
class LateThanksPopup : public IUIPopup {
 public:
  static void Owe(const std::string& player, const std::string& transaction, const std::string& product);
  static void SayInLobby();  // to whoever is there; elsewhere it waits for the next lobby
  int GetPriority() const override { return 4; }
  void Initialize(IUIPopupManager& manager) override;
  std::optional<WaitForDialogResult> ShowPopup() override;
};
}
