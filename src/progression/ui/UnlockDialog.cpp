#include "progression/ui/UnlockDialog.hpp"

#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/localization/LocalizationManager.hpp"
#include "progression/UnlockManager.hpp"

namespace cribbage {
REGISTER(UnlockDialog)
SCREEN(unlock, "an unlocked power-up: unlock:Undo") {
  UnlockDialog::Show(word.empty() ? UnlockType::Undo : Parse<UnlockType>(word), {});
}

UnlockDialog& UnlockDialog::Load(std::function<void()> handler) {
  auto& dialog = *LoadView<UnlockDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::UnlockDialog);
  dialog.completionHandler = std::move(handler);
  return dialog;
}

static std::string TextFor(TextTypeEnum kind, UnlockType item) {
  const auto key = AppManager::GetMapedText(kind, item);
  return key.starts_with("STRING_") ? LocalizationManager::GetLocalizedString(key) : "";
}

UnlockDialog& UnlockDialog::Show(UnlockType unlockItem, std::function<void()> handler) {
  auto& dialog = Load(std::move(handler));
  dialog.unlockItem = unlockItem;
  UnlockManager::UnlockItem(unlockItem);
  return dialog;
}
UnlockDialog& UnlockDialog::Show(bool forceExit, std::function<void()> handler) {
  auto& dialog = Load(std::move(handler));
  dialog.headerText->Owner().SetActive(false);
  dialog.Owner().Get<Machine>()->Set("ForceSkipToExit", forceExit);
  return dialog;
}

void UnlockDialog::ShowMode(GameMode gameMode) {
  for (auto& example : itemSpawnContainer->Children()) example->Destroy();
  engine::Make(gameMode == GameMode::Muggins ? "MissedPair" : "ShotgunIcon", *itemSpawnContainer);
  descriptionText->text = fmt::format("You can play {} now!", Name(gameMode));
}

void UnlockDialog::FirstFrame() {
  MomentDialog::FirstFrame();
  if (unlockItem == UnlockType::None) return;
  headerText->text = TextFor(TextTypeEnum::UnlockItemTitle, unlockItem);
  descriptionText->text = TextFor(TextTypeEnum::UnlockItemDescription, unlockItem);
  for (auto& example : itemSpawnContainer->Children()) example->Destroy();
  const auto* picture = AppManager::GetAssetByName<ObjectTemplate>(AssetTypeConfig::UnlockDialogs, unlockItem);
  if (picture) AppManager::AssetInstantiator().Instantiate(*picture, itemSpawnContainer.Get());
}
}
