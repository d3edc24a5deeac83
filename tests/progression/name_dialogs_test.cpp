#include "cloud/variables/VariableManager.hpp"
#include "engine/preferences.hpp"
#include "engine/robot.hpp"
#include "progression/profile/NameDialogs.hpp"
#include "progression/profile/PlayerProfileManager.hpp"
#include "tests/backend/account.hpp"

namespace cribbage {
using Manager = PlayerProfileManager;

// A new player in front of the dialogs that ask for a name.
struct NameDialogs : testing::Test {
  static inline Json variant;
  engine::Robot robot;
  int ended = 0;
  std::function<void()> end = [this] { ++ended; };

  void Begin(const char* place) {
    Log::SetListener([](LogKind, const std::string&) {});
    variant = place;
    VariableManager::remoteValue = [](const std::string& key) {
      return key == "userNameOnboardingVariant" ? &variant : nullptr;
    };
    engine::Preferences::Set("zentocloud.variablesEverLoaded", 1);
    (new StorageManager)->Initialize().Forget();
    (new PlayFabManager)->Initialize().Forget();
    LogIn();
    (new Manager)->Initialize().Forget();
  }
  static std::string Name() { return Manager::CurrentPlayerProfile().Name(); }
  std::string Typed(const std::string& dialog) const {
    return robot.Find(dialog + "/NameInputField")->Get<TextField>()->Text();
  }
  void Write(const std::string& dialog, const std::string& text) {
    robot.WaitFor(dialog + "/NameInputField");
    robot.Find(dialog + "/NameInputField")->Get<TextField>()->SetText("");
    robot.Press(dialog + "/NameInputField");
    robot.Type(text);
  }
  void Answer(const std::string& button) {
    robot.WaitFor(button);
    robot.Press(button);
  }
};

TEST_F(NameDialogs, OfferANameThatThePlayerMayKeep) {
  Begin("profileFirstOpen");
  ASSERT_TRUE(Manager::CanShowNameOnBoarding(OnBoardingPlace::profileFirstOpen));
  EXPECT_FALSE(Manager::CanShowNameOnBoarding(OnBoardingPlace::lobbyOpenFtue));
  CreateRandomNameDialog::Show(end);
  EXPECT_FALSE(Manager::CanShowNameOnBoarding(OnBoardingPlace::profileFirstOpen)) << "it asks once";
  robot.WaitFor("CreateRandomNameDialog/RandomButton");
  const auto first = Typed("CreateRandomNameDialog");
  EXPECT_GE(first.size(), 3u);
  for (int i = 0; i < 9 && Typed("CreateRandomNameDialog") == first; ++i)
    robot.Press("CreateRandomNameDialog/RandomButton");
  const auto offered = Typed("CreateRandomNameDialog");
  EXPECT_NE(offered, first);
  robot.Press("CreateRandomNameDialog/ConfirmButton");
  robot.WaitUntil([&] { return ended > 0; });
  EXPECT_EQ(Name(), offered);
  EXPECT_TRUE(Manager::FreeNameChangeAvailable());
  robot.Wait(1);
  EXPECT_EQ(ended, 1);
}

TEST_F(NameDialogs, LetNobodyOutUnnamedUnlessANameWasRefused) {
  Begin("lobbyOpenFtue");
  CreateRandomNameDialog::Show(end);
  robot.WaitFor("CreateRandomNameDialog/ConfirmButton");
  EXPECT_FALSE(robot.Find("CreateRandomNameDialog/CloseButton"));
  robot.Back();
  robot.Wait(.5);
  Write("CreateRandomNameDialog", "A -l");
  EXPECT_EQ(Typed("CreateRandomNameDialog"), "Al");
  robot.Press("CreateRandomNameDialog/ConfirmButton");
  Answer("ErrorDialog/Close");
  services::LocalBackend().SetFaults({{.fault = services::BackendFault::Unreachable}});
  Write("CreateRandomNameDialog", "Bartleby");
  robot.Press("CreateRandomNameDialog/ConfirmButton");
  Answer("ErrorDialog/Close");
  robot.WaitFor("CreateRandomNameDialog/CloseButton");
  EXPECT_EQ(ended, 0);
  robot.Back();
  robot.WaitGone("CreateRandomNameDialog");
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(Name(), "Guest");
}

TEST_F(NameDialogs, AskTwiceBeforeATypedNameIsEverybodys) {
  Begin("");
  ChangeNameDialog::Show(Manager::FreeNameChangeAvailable(), end);
  Write("FirstChangeNameDialog", "Bartleby");
  robot.Press("FirstChangeNameDialog/ConfirmButton");
  Answer("ChangeNameConfirmDialog/CancelButton");
  Write("FirstChangeNameDialog", "Bartleby");
  robot.Press("FirstChangeNameDialog/ConfirmButton");
  EXPECT_EQ(ended, 0);
  Answer("ChangeNameConfirmDialog/ConfirmButton");
  robot.WaitUntil([&] { return ended > 0; });
  EXPECT_EQ(Name(), "Bartleby");

  ChangeNameDialog::Show(Manager::FreeNameChangeAvailable(), end);
  Write("ChangeNameDialog", "Bartleby");
  EXPECT_NE(robot.Find("ChangeNameDialog/PriceLabel")->Get<Label>()->text.find("100"), std::string::npos);
  robot.Press("ChangeNameDialog/ConfirmButton");
  Answer("ChangeNameConfirmDialog/ConfirmButton");
  Answer("ErrorDialog/Close");
  robot.WaitFor("ChangeNameDialog/CloseButton");
  robot.Press("ChangeNameDialog/CloseButton");
  EXPECT_EQ(ended, 2);
}

TEST_F(NameDialogs, LeadToTheStoreWhenCoinsAreMissing) {
  Begin("");
  PlayFabManager::SetFlag(Manager::NAME_CHANGED_FREE_FLAG, true);
  PlayFabManager::UpdateCurrency("CN", 30);
  ChangeNameDialog::Show(false, end);
  Write("ChangeNameDialog", "Bartleby");
  robot.Press("ChangeNameDialog/ConfirmButton");
  Answer("ChangeNameConfirmDialog/ConfirmButton");
  robot.WaitFor("QuickStoreCanvas");
  EXPECT_EQ(ended, 0);
  robot.Back();
  robot.WaitUntil([&] { return ended == 1; });
}

// After the fourth offer the player had better choose himself.
TEST_F(NameDialogs, StopRollingNamesAfterAWhile) {
  Begin("profileFirstOpen");
  Manager::SetRendomNameShowDialogCount(2);
  const auto refuse = [&] {
    Write("CreateRandomNameDialog", "shithead");
    robot.Press("CreateRandomNameDialog/ConfirmButton");
    Answer("ErrorDialog/Close");
  };
  CreateRandomNameDialog::Show(end);
  refuse(), refuse();
  robot.WaitFor("FirstChangeNameDialog/ConfirmButton");
  EXPECT_FALSE(robot.Find("CreateRandomNameDialog"));
}
}
