#pragma once
#include "debug/DebugInputField.hpp"
#include "debug/LogText.hpp"

// How a page of the console is written:
//  1. Its view stands in assets/views/console, and DebugConsole.view has its tab. Write a class of the view's name:
//       class DebugConsoleAdsTab : public TabPanel {
//        public:
//         FIELDS(TabPanel, timer, bannerToggle, statRevenue, season, &DebugConsoleAdsTab::ShowTestBanner)
//         void ShowTestBanner();
//       };
//       REGISTER(DebugConsoleAdsTab)                 and take the question mark away behind its name in the view.
//  2. Each key that bears the name of an operation in FIELDS calls it; nothing else is to be done for it.
//     Keys that the code makes: AddKey(*stores, "Coins", [] { .. }).
//  3. ToolFact    Ref<Label> timer;               the view's first line says timer=Timer/Value
//     ToolValue   Ref<DebugInputField> stat;      stat->Setup(get, set), or plainly stat->Text()
//     ToolSwitch  Ref<Toggle> bannerToggle;       ->Set(on), ->changed = [this](bool on) { .. }
//     ToolChoice  Ref<DropDown> season;           ->SetOptions({..}, chosen), ->chosen, ->changed
//     ToolLog     Ref<Label> consoleText;         ->text = ShownLog(log)
//  4. What can't be done now throws: `throw std::runtime_error("no goal is running")`. The key writes that into the log
//     as an error, with its name. Whatever changes the running game goes through TableCalls.
//  5. FirstFrame() runs when the page is opened for the first time, Enabled() each time; Created() calls the base's.
//     Dialogs that a page opens lie above the console; one that shall be seen in the game: CloseConsole() first.
namespace cribbage {
class TabPanel : public Component {
 protected:
  void Created() override;
  Button& AddKey(Object& to, const std::string& text, std::function<void()> call, const std::string& view = "ToolKey");
  void CloseConsole();
};

// Binds all keys below `owner` that bear the name of one of its operations; parts of a page call it themselves.
void BindKeys(Component& owner);
}
