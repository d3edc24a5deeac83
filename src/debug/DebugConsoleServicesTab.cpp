#include "app/AppSettings.hpp"
#include "app/EnvironmentManager.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/TestFlightUtility.hpp"
#include "app/notifications/LocalNotificationManager.hpp"
#include "backend/AuthorizationManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "debug/TabPanel.hpp"
#include "engine/preferences.hpp"
#include "engine/world.hpp"
#include "progression/social/FacebookManager.hpp"

// Who the player is to whom, and where the program looks. Each part stands for itself.
namespace cribbage {
static void QuitApplication() {
  engine::Preferences::Save();
  engine::TheWorld().isOver = true;
}

class DebugConsoleServicesTab : public TabPanel {};
REGISTER(DebugConsoleServicesTab)

namespace {
class IdentityLabel : public Component {
  void FirstFrame() final { Owner().Find("Value")->Get<Label>()->text = Identity(); }
  virtual std::string Identity() const = 0;
};
}
class PlayFabTitleIdLabel : public IdentityLabel {
  std::string Identity() const override {
    const auto title = LocalUserSettings::lastPlayFabTitleId.Get().value_or("");
    return title + "-" + (title == AppSettings::Text("backendTitleDev") ? "Dev" : "Prod");
  }
};
class DebugPlayFabUserIdLabel : public IdentityLabel {
  std::string Identity() const override { return PlayFabManager::PlayFabId(); }
};
class DebugAdvertisingIdLabel : public IdentityLabel {
  std::string Identity() const override { return SystemInfoManager::AdvertisingIdentifier(); }
};
REGISTER(PlayFabTitleIdLabel)
REGISTER(DebugPlayFabUserIdLabel)
REGISTER(DebugAdvertisingIdLabel)

// This id alone opens the account, and pictures of the console are sent around: it shows once it is tapped.
class CustomIDInfo : public Component {
 public:
  Ref<DebugInputField> _tfInput;
  Ref<Button> _button;
  FIELDS(Component, _tfInput, _button)

 private:
  void FirstFrame() override {
    _tfInput->inputField->hidden = true;
    _tfInput->SetText(AuthorizationManager::CustomID());
    _button->clicked = [this] {
      const auto& id = _tfInput->Text();
      if (id.empty()) return LogError("Without an id the player would be lost");
      engine::Preferences::Set(PreferencesGlossary::PREFERENCES_KEY, id);
      QuitApplication();
    };
  }
  void Frame() override {
    auto& field = *_tfInput->inputField;
    if (!field.hidden || !engine::TheInput().HasFocus(field)) return;
    field.hidden = false;
    field.SetText(std::string(field.Text()));
  }
};
REGISTER(CustomIDInfo)

class DebugBackendEnvironmentOverrideDropdown : public Component {
  void Created() override {
    auto* dropdown = Owner().Get<DropDown>();
    std::vector<std::string> names;
    for (auto& [name, value] : NamesOf(BackendEnvironment{}).Members()) names.push_back(std::string(name));
    dropdown->SetOptions(names, int(EnvironmentManager::GetBackendEnvironment()));
    dropdown->changed = [dropdown](int chosen) {
      const auto environment = Parse<BackendEnvironment>(dropdown->options.at(size_t(chosen)));
      if (environment == EnvironmentManager::GetBackendEnvironment()) return;
      EnvironmentManager::SetBackendEnvironment(environment);
      QuitApplication();
    };
  }
};
REGISTER(DebugBackendEnvironmentOverrideDropdown)

class TestFlightOverrideDropdown : public Component {
  void FirstFrame() override {
    auto* dropdown = Owner().Get<DropDown>();
    const auto now = TestFlightUtility::IsTestFlightBuildOverride();
    dropdown->SetOptions({"TestFlight: Default", "TestFlight: Force ON", "TestFlight: Force OFF"}, !now   ? 0
                                                                                                   : *now ? 1
                                                                                                          : 2);
    dropdown->changed = [](int chosen) {
      TestFlightUtility::SetIsTestFlightBuildOverride(chosen == 1 || chosen == 2 ? std::optional(chosen == 1)
                                                                                 : std::nullopt);
    };
  }
};
REGISTER(TestFlightOverrideDropdown)

class DebugFacebookLogout : public Component {
  void FirstFrame() override {
    Owner().Get<Button>()->clicked = [this] {
      FacebookManager::Signout();
      if (!FacebookManager::IsSignedIn()) Owner().Destroy();
    };
  }
};
REGISTER(DebugFacebookLogout)

class DebugPushRegisterButton : public Component {
 public:
  static bool IsRegistered() { return LocalNotificationManager::IsRegistered(); }

 private:
  void FirstFrame() override {
    Owner().Get<Button>()->clicked = [] {
      if (IsRegistered()) return LogWarning("Only the phone's settings can end that");
      LocalNotificationManager::Register([](bool) {});
    };
    ShowState();
  }
  void Frame() override {
    if (IsRegistered() != lastRegistered) ShowState();
  }
  void ShowState() {
    lastRegistered = IsRegistered();
    Owner().Get<Button>()->SetText(lastRegistered ? "Unregister" : "Register");
  }
  bool lastRegistered = false;
};
REGISTER(DebugPushRegisterButton)

class CopyLabelToClipboard : public Component {
 public:
  std::string labelToCopy;  // where it stands in the page
  FIELDS(Component, labelToCopy)

 private:
  void FirstFrame() override {
    Owner().Get<Button>()->clicked = [this] {
      LogInfo("Setting clipboard");
      const auto& page = Owner().GetInParents<TabPanel>()->Owner();
      SystemInfoManager::SetClipboardContents(page.Find(labelToCopy)->Get<Label>()->text);
    };
  }
};
REGISTER(CopyLabelToClipboard)

// What tests need of the social network, once somebody has logged in there.
class DebugContentLoader : public Component {
 public:
  engine::View fbTestPrefab;
  FIELDS(Component, fbTestPrefab)

 private:
  void Created() override {
    if (FacebookManager::IsSignedIn()) engine::Make(fbTestPrefab.name, Owner()).MoveTo(0);
  }
};
REGISTER(DebugContentLoader)
}
