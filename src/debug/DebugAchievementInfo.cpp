#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "debug/TabPanel.hpp"
#include "goals/achievements/AchievementManager.hpp"

namespace cribbage {
class DebugAchievementInfo;

// One achievement in the list.
class OneBtnAchiev : public Component {
 public:
  static constexpr int sizeTier = 28, sizeInfo = 20;
  void Set(DebugAchievementInfo& tab, const Ptr<ActiveAchievementItem>& achievement, int position, size_t count);
  void OnClick();
  void Mark(bool isChosen) {
    Owner().Get<Panel>()->surface = &engine::TheTheme().surfaces.at(isChosen ? "toollit" : "toolkey");
  }
  ActiveAchievementItem& Achievement() const { return *aai; }

 private:
  std::string Details() const;
  int index = 0;  // from 1
  Ref<DebugAchievementInfo> debugAchievementInfo;
  Ptr<ActiveAchievementItem> aai;
};
REGISTER(OneBtnAchiev)

// All achievements, and the tiers of the chosen one.
class DebugAchievementInfo : public TabPanel {
 public:
  void BtnDebugSetLastButOneProgress() { Counting().DebugSetLastButOneProgress(); }
  void BtnDebugCompleteCurrentTier() { Counting().DebugCompleteCurrentTier(); }
  void Select(int index, const std::string& details);

  engine::View prefabOneBtnAchiev;
  Ref<Object> parentForButtons;
  Ref<Label> textInfo;
  FIELDS(TabPanel, prefabOneBtnAchiev, parentForButtons, textInfo, &DebugAchievementInfo::BtnDebugSetLastButOneProgress,
         &DebugAchievementInfo::BtnDebugCompleteCurrentTier)

 private:
  void Enabled() override;
  void Disabled() override { NotificationManager::RemoveObserver(this); }
  void ShowList();
  ActiveAchievementItem& Counting() const;
  std::vector<Ref<OneBtnAchiev>> listOneBtnAchiev;
  int lastSelectAchiev = 0;
};
REGISTER(DebugAchievementInfo)

void OneBtnAchiev::Set(DebugAchievementInfo& tab, const Ptr<ActiveAchievementItem>& achievement, int position,
                       size_t count) {
  debugAchievementInfo = tab, aai = achievement, index = position;
  auto* button = Owner().Get<Button>();
  button->SetText(fmt::format("<size=16>{} / {}</size> id = {}", index, count, aai->AchieveID()));
  button->clicked = [this] { OnClick(); };
}
void OneBtnAchiev::OnClick() { debugAchievementInfo->Select(index - 1, Details()); }

std::string OneBtnAchiev::Details() const {
  const auto& specification = aai->AchievementItemSpecification();
  const auto& needs = specification.UnlockRequirements;
  std::string text =
      fmt::format("<size={}>\n UnReq = {}. MinLeague = {}", sizeInfo, needs.MinExpLevel, Name(needs.MinLeague));
  const int current = aai->CurrentTier();
  if (current >= aai->TotalTiers()) text += "<color=red> DONT HAVE TIER </color>";
  for (int i = 0; i < aai->TotalTiers(); ++i) {
    const auto& tier = specification.Tiers[size_t(i)];
    text += fmt::format("\n\n <size={}>tier = {}</size>\n RewardId = {}\n Type = {}", sizeTier, i, tier.Reward.Id,
                        Name(tier.Reward.Type));
    if (i == current)
      text += fmt::format("\n <color=red> TargetProgress = {}    CurrentProgress = {} </color>", aai->TargetProgress(),
                          aai->CurrentProgress());
    const auto& parameters = tier.ProgressTrackingStrategy.Parameters;
    text += "\n Amount = " + (parameters.is_null() ? "" : WithoutTags(parameters.dump()));
  }
  return WithBreaks(text + "</size>");
}

void DebugAchievementInfo::Enabled() {
  for (const auto name : {Notifications::ACHIEVEMENT_INITIALIZE, Notifications::ACHIEVEMENT_UPDATE})
    NotificationManager::AddObserver(this, name, &DebugAchievementInfo::ShowList);
  ShowList();
}
void DebugAchievementInfo::ShowList() {
  for (auto& button : listOneBtnAchiev)
    if (button) button->Owner().Destroy();
  listOneBtnAchiev.clear();
  const auto& all = AchievementManager::ActiveAchievementItems();
  LogInfo("show count = {}", all.size());
  for (auto& achievement : all) {
    auto& button = engine::Make<OneBtnAchiev>(prefabOneBtnAchiev.name, *parentForButtons);
    listOneBtnAchiev.push_back(&button);
    button.Set(*this, achievement, int(listOneBtnAchiev.size()), all.size());
  }
  if (all.empty()) return;
  lastSelectAchiev = std::min(lastSelectAchiev, int(all.size()) - 1);
  listOneBtnAchiev[size_t(lastSelectAchiev)]->OnClick();
}
void DebugAchievementInfo::Select(int index, const std::string& details) {
  lastSelectAchiev = index;
  textInfo->text = details;
  for (size_t i = 0; i < listOneBtnAchiev.size(); ++i) listOneBtnAchiev[i]->Mark(int(i) == index);
}

ActiveAchievementItem& DebugAchievementInfo::Counting() const {
  if (listOneBtnAchiev.empty()) throw std::runtime_error("there are no achievements");
  auto& chosen = listOneBtnAchiev[size_t(lastSelectAchiev)]->Achievement();
  if (chosen.IsFinished()) throw std::runtime_error(chosen.AchieveID() + " is locked or finished");
  return chosen;
}
}
