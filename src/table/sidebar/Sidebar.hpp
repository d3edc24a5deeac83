#pragma once
#include "app/assets/AssetIds.hpp"
#include "ui/PopupManager.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
class GameBoard;
// The menu that slides in from the edge, in the lobby and at the table.
class Sidebar : public PresentableCanvas {
 public:
  static Sidebar* Show(std::function<void()> completionHandler);
  static GeneralUIAssetId GetPrefabPath();
  static void DismissFromController();
  static Sidebar* SidebarInstance() { return instance.Get(); }
  void DismissAfterAnimation();  // the closing slide has ended

 private:
  void FirstFrame() override;
  void Gone() override;
  std::function<void()> _completionHandler;
  static inline Ref<Sidebar> instance;  // the one opened last
};

// What its buttons do.
class SidebarController : public Component {
 public:
  static void Dismiss();  // starts the closing slide
  void UserSelectedResume();
  void UserSelectedMainMenu();
  void UserSelectedForfeitWithConfirmation();
  void UserSelectedForfeit();
  void UserSelectedContact();
  void StartTutorial();
  static void GiveUp(const Ptr<GameBoard>& board);  // he is sure

  Ref<Object> sidebar;
  Ref<Tap> close;
  Ref<Button> resume, mainMenu, leave, contact;
  FIELDS(Component, sidebar, close, Optional(resume), Optional(mainMenu), Optional(leave), Optional(contact))

 private:
  void Created() override;
  void FirstFrame() override;
  static void DisconnectMultiplayer();
  static void ForfeitGameToMenu(const Ptr<GameBoard>& board);
  static void ForfeitToMenu(const GameBoard& board);
  static inline Ref<Machine> animator;
};

class SidebarUiPopupController : public IUIPopup {
 public:
  int GetPriority() const override { return 6; }
  void Initialize(IUIPopupManager& manager) override { manager.SetPopupWaitList(this); }
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override { Sidebar::DismissFromController(); }
};
}
