#pragma once
#include "app/ItemTypes.hpp"
#include "core/rules/Enums.hpp"
#include "ui/MomentDialog.hpp"

namespace cribbage {
// A power-up or another feature can be used from now on.
class UnlockDialog : public MomentDialog {
 public:
  static UnlockDialog& Show(UnlockType unlockItem, std::function<void()> handler);  // and unlocks it
  static UnlockDialog& Show(bool forceExit, std::function<void()> handler);         // for whoever fills it

  void ShowMode(GameMode gameMode);

  Ref<Object> itemSpawnContainer;
  Ref<Label> headerText, descriptionText;
  FIELDS(MomentDialog, itemSpawnContainer, headerText, descriptionText)

 protected:
  void FirstFrame() override;
  void Sample() override { unlockItem = UnlockType::Undo; }

 private:
  static UnlockDialog& Load(std::function<void()> handler);
  UnlockType unlockItem{};
};
}
