#include "debug/TabPanel.hpp"
#include "goals/ChallengeManager.hpp"

namespace cribbage {
// A challenge made at random of the template that was chosen last. Title data comes anew with each login, hence a copy.
class DebugConsoleGeneratedChallengePanel : public Component {
 public:
  void SetChallenge(const Challenge& challenge) {
    challengeTemplate = challenge;
    Refresh();
  }
  void Refresh() {
    if (!challengeTemplate) return;
    generatedChallenge = ChallengeManager::CreateRandomChallenge(*challengeTemplate);
    constexpr JsonForm kReadable{.names = true, .indent = true};
    jsonLabel->text = generatedChallenge ? ShownLog(ToText(*generatedChallenge, kReadable)) : "";
  }
  void ActivateChallenge() {
    if (generatedChallenge) ChallengeManager::ActivateGeneratedChallenge(*generatedChallenge);
  }

  Ref<Label> jsonLabel;
  FIELDS(Component, jsonLabel)

 private:
  void FirstFrame() override { jsonLabel->text = ""; }
  std::optional<Challenge> challengeTemplate, generatedChallenge;
};
REGISTER(DebugConsoleGeneratedChallengePanel)

class RandomChallengeButton : public Component {
 public:
  Challenge challengeTemplate;
  Ref<DebugConsoleGeneratedChallengePanel> generatedPanel;
  engine::Color classicColor = engine::kWhite, mugginsColor = engine::kWhite, shotgunColor = engine::kWhite;
  FIELDS(Component, classicColor, mugginsColor, shotgunColor)

 private:
  void FirstFrame() override {
    auto* button = Owner().Get<Button>();
    button->clicked = [this] { generatedPanel->SetChallenge(challengeTemplate); };
    button->SetText(fmt::format("{} ==> {}", challengeTemplate.id, challengeTemplate.title));
    if (const auto* colour = ColorOfMode()) button->label->color = *colour;
  }
  const engine::Color* ColorOfMode() const {
    switch (challengeTemplate.gameMode) {
      case GameMode::Classic: return &classicColor;
      case GameMode::Muggins: return &mugginsColor;
      case GameMode::Shotgun: return &shotgunColor;
      default: return nullptr;
    }
  }
};
REGISTER(RandomChallengeButton)

// Templates at the left make a challenge at random.
class DebugConsoleChallengesTab : public TabPanel {
 public:
  void ActivateChallenge() { generatedPanel->ActivateChallenge(); }
  void CompleteChallenge() {
    const auto running = ChallengeManager::ActiveChallenge();
    if (!running) throw std::runtime_error("no challenge is running");
    running->Complete(false);
  }
  void ClearChallenges() { ChallengeManager::Reset(); }

  engine::View challengePrefab;
  Ref<Object> entries;
  Ref<DebugConsoleGeneratedChallengePanel> generatedPanel;
  FIELDS(TabPanel, challengePrefab, entries, generatedPanel, &DebugConsoleChallengesTab::ActivateChallenge,
         &DebugConsoleChallengesTab::CompleteChallenge, &DebugConsoleChallengesTab::ClearChallenges)

 private:
  void FirstFrame() override {
    for (const auto* challenge : ChallengeManager::GetChallengeTemplates()) {
      auto& row = engine::Make<RandomChallengeButton>(challengePrefab.name, *entries);
      row.challengeTemplate = *challenge;
      row.generatedPanel = generatedPanel;
    }
  }
};
REGISTER(DebugConsoleChallengesTab)
}
