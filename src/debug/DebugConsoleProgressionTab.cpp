#include "debug/TabPanel.hpp"
#include "engine/time.hpp"
#include "progression/PerkManager.hpp"

namespace cribbage {
class DebugConsoleProgressionTab : public TabPanel {};
REGISTER(DebugConsoleProgressionTab)

// One perk, on or off.
class DebugPerkControl : public Component {
 public:
  Perk perk;
  Ref<Label> perkIdLabel;
  Ref<Button> perkButton;
  FIELDS(Component, perkIdLabel, perkButton)

 private:
  void FirstFrame() override {
    perkIdLabel->text = perk.id;
    perkButton->clicked = [this] {
      perk.IsActive() ? PerkManager::ForceExpire(perk) : void(PerkManager::ActivatePerk(perk));
      UpdateButton();
    };
    UpdateButton();
  }
  void UpdateButton() { perkButton->SetText(perk.IsActive() ? "Expire" : "Activate"); }
};
REGISTER(DebugPerkControl)

class DebugPerksController : public Component {
 public:
  engine::View perkControlPrefab;
  FIELDS(Component, perkControlPrefab)

 private:
  void FirstFrame() override {
    for (auto& perk : PerkManager::AllPerks())
      engine::Make<DebugPerkControl>(perkControlPrefab.name, Owner()).perk = perk;
  }
};
REGISTER(DebugPerksController)

// Lets the whole game run at double speed; it goes on when the console is closed.
class TimescaleButton : public Component {
 public:
  Ref<Label> buttonLabel;
  FIELDS(Component, buttonLabel)

 private:
  static engine::Clock& Clock() { return engine::TheClock(); }
  void Created() override {
    Owner().Get<Button>()->clicked = [this] {
      Clock().SetScale(Clock().Scale() == 1 ? 2 : 1);
      ShowState();
    };
    ShowState();
  }
  void Frame() override {
    if (Clock().Scale() != lastTimeScaleValue) ShowState();
  }
  void ShowState() {
    lastTimeScaleValue = Clock().Scale();
    buttonLabel->text = lastTimeScaleValue >= 2 ? "Fast" : "Normal";
  }
  double lastTimeScaleValue = 1;
};
REGISTER(TimescaleButton)
}
