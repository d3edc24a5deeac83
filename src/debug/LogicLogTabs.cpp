#include "app/SessionManager.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "debug/TabPanel.hpp"
#include "engine/files.hpp"

namespace cribbage {
// Chooses a log on the pages below; the chosen one is lit.
class DebugBtnFeatureType : public Component {
 public:
  EnumFeatureType analyticType = EnumFeatureType::service;
  FIELDS(Component, analyticType)
  std::function<void(EnumFeatureType)> actionClickListner;
  void UpdateView(EnumFeatureType selected) {
    const auto* surface = analyticType == selected ? "toollit" : "toolkey";
    Owner().Get<Panel>()->surface = &engine::TheTheme().surfaces.at(surface);
  }

 private:
  void Created() override {
    Owner().Get<Tap>()->clicked = [this] {
      if (actionClickListner) actionClickListner(analyticType);
    };
  }
};
REGISTER(DebugBtnFeatureType)

// What features wrote about themselves, a page at a time.
class LogicLogTab : public TabPanel {
 public:
  void SelectTypeListener(EnumFeatureType type);
  void NextClickListener();
  void CleanLogClickListener() { LogicLogManager::Instance().CleanLog(selectedFeatureType); }
  void CopyLogToClipBoardListener() { SystemInfoManager::SetClipboardContents(WholeLog()); }
  void SaveToFileListener();

  Ref<Label> consoleText;
  Ref<Button> nextBtn;
  FIELDS(TabPanel, consoleText, nextBtn, &LogicLogTab::NextClickListener, &LogicLogTab::CleanLogClickListener,
         &LogicLogTab::CopyLogToClipBoardListener, &LogicLogTab::SaveToFileListener)

 protected:
  explicit LogicLogTab(EnumFeatureType selected) : selectedFeatureType(selected) {}

 private:
  void FirstFrame() override;
  void Frame() override;
  const LogicLogManager::Pages& Pages() const { return LogicLogManager::Instance().GetLogByType(selectedFeatureType); }
  std::string WholeLog() const;
  void UpdateViue();
  void UpdateLogText();

  EnumFeatureType selectedFeatureType;
  size_t index = 0;
  bool hasNews = false;  // shown once a frame, however many lines come
  Subscription updates;
};

class DebugFeaturesLogicConsoleTab : public LogicLogTab {
 public:
  DebugFeaturesLogicConsoleTab() : LogicLogTab(EnumFeatureType::service) {}
};
REGISTER(DebugFeaturesLogicConsoleTab)

class DebugAnalyticConsoleTab : public LogicLogTab {
 public:
  DebugAnalyticConsoleTab() : LogicLogTab(EnumFeatureType::corvaneAnalytic) {}
};
REGISTER(DebugAnalyticConsoleTab)

void LogicLogTab::FirstFrame() {
  for (auto* button : Owner().GetAllInChildren<DebugBtnFeatureType>())
    button->actionClickListner = [this](EnumFeatureType type) { SelectTypeListener(type); };
  updates = LogicLogManager::Instance().updateLogListener.Subscribe([this](EnumFeatureType type) {
    if (type == selectedFeatureType) hasNews = true;
  });
  UpdateViue();
}
void LogicLogTab::Frame() {
  if (std::exchange(hasNews, false)) UpdateLogText();
}

void LogicLogTab::SelectTypeListener(EnumFeatureType type) {
  if (std::exchange(selectedFeatureType, type) != type) UpdateViue();
}
void LogicLogTab::UpdateViue() {
  index = 0;
  UpdateLogText();
  for (auto* button : Owner().GetAllInChildren<DebugBtnFeatureType>()) button->UpdateView(selectedFeatureType);
}
void LogicLogTab::NextClickListener() {
  ++index;
  UpdateLogText();
}
void LogicLogTab::UpdateLogText() {
  const auto& pages = Pages();
  if (index >= pages.size()) index = 0;
  nextBtn->SetText(fmt::format("{}/{}", index + 1, pages.size()));
  nextBtn->Owner().SetActive(pages.size() > 1);
  consoleText->text = pages.empty() ? "EMPTY" : ShownLog(pages[index]);
}

std::string LogicLogTab::WholeLog() const {
  std::string log;
  for (auto& page : Pages()) log += page + '\n';
  return log;
}
void LogicLogTab::SaveToFileListener() {
  const auto name = fmt::format("CribbageLog_Version_{}__Session_{}.txt", SystemInfoManager::BundleVersion(),
                                SessionManager::SessionCount());
  const auto file = engine::DataFolder() / name;
  engine::WriteFile(file, WholeLog());
  LogInfo("the log is kept in {}", file.string());
}
}
