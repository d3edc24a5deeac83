#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// What testers see of the game's inside: a page for each tab. TabPanel.hpp says how a page is written.
class DebugConsole : public PresentableCanvas {
 public:
  static void Show(const std::string& tab = "");  // for testers only; without a tab the one that was open last

  Ref<Label> title;
  Ref<Tap> close, newest;
  FIELDS(PresentableCanvas, title, close, newest)

 protected:
  void FirstFrame() override;
};

class TabPanelController;
class TabButton : public Component {
 public:
  void Select();
  engine::View tabPrefab;
  FIELDS(Component, tabPrefab)

 protected:
  void Created() override;
};

// Tabs, and the page of each, which is made when it is first opened and then kept.
class TabPanelController : public Component {
 public:
  void SelectTabPanel(const std::string& tabPrefab);
  TabButton* GetTabButton(const std::string& tabName) const;
  engine::Signal<const std::string&> selected;  // the tab's caption

  Ref<Object> tabButtons, tabPanels;
  FIELDS(Component, tabButtons, tabPanels)

 protected:
  void FirstFrame() override;

 private:
  std::map<std::string, Ref<Object>> createdPanels;
};
}
