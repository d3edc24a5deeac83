#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "store/UIStoreManager.hpp"
#include "tests/engine/run.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
static std::string shown;

class Entry : public IUIPopup {
 public:
  Entry(char name, int priority = 0, bool main = false) : name(name), priority(priority), main(main) {}
  bool IsMainPriority() const override { return main; }
  int GetPriority() const override { return priority; }
  void Initialize(IUIPopupManager& manager) override { manager.SetPopupWaitList(this); }
  std::optional<WaitForDialogResult> ShowPopup() override {
    shown += name;
    if (name == '!') throw std::runtime_error("can't be shown");
    return result;
  }
  void ClosePopup() override { shown += '-'; }
  const char name;
  const int priority;
  const bool main;
  WaitForDialogResult result;
};
static Ptr<Entry> Make(char name, int priority = 0, bool main = false) { return New<Entry>(name, priority, main); }

struct Popups : testing::Test {
  PopupManager& manager = *new PopupManager;
  engine::Object& listener = engine::TheWorld().Add("listener");
  void SetUp() override {
    manager.Initialize().Forget();
    NotificationManager::AddObserver(&listener, PopupManager::BeginShowPopups, [] { shown += '('; });
    NotificationManager::AddObserver(&listener, PopupManager::EndShowPopups, [] { shown += ')'; });
  }
  std::string Finish() {
    for (int i = 0; i < 20 && PopupManager::IsActive(); ++i) {
      if (auto* entry = dynamic_cast<Entry*>(manager.CurrentPopup())) entry->result.Complete();
      RunFor(.1);
    }
    EXPECT_FALSE(PopupManager::IsActive());
    return shown;
  }
};

TEST_F(Popups, AreShownInTheOrderTheyCameWhateverTheirPriority) {
  for (auto& entry : {Make('A', 0), Make('B', 5), Make('C', 5), Make('D', 1)}) entry->Initialize(manager);
  PopupManager::StartQueuePopup();
  EXPECT_EQ(Finish(), "(ABD)");
}
TEST_F(Popups, AMainEntryEmptiesTheQueueAndKeepsLaterOnesOut) {
  for (auto& entry : {Make('A', 1), Make('M', 2, true), Make('B', 3)}) entry->Initialize(manager);
  PopupManager::StartQueuePopup();
  EXPECT_EQ(Finish(), "(M)");
  EXPECT_EQ(manager.CurrentPriorityLevel(), 0);
}
TEST_F(Popups, EqualPrioritiesAreKeptOutOnlyWhenAsked) {
  PopupManager::ShowPopup(Make('A', 6));
  PopupManager::ShowPopup(Make('B', 6), true);
  PopupManager::ShowPopup(Make('C', 6));
  EXPECT_EQ(Finish(), "(AC)");
}
TEST_F(Popups, ClosingThePreviousOneTurnsTheQueueRound) {
  for (char name : std::string("DABC")) PopupManager::ShowPopup(Make(name));
  PopupManager::ShowPopupWithClosePreviosly(Make('X'));
  EXPECT_EQ(Finish(), "(D-(XCBA)");
}
TEST_F(Popups, ForcedOnesComeFirstAndTheClosedOneComesBack) {
  for (char name : std::string("DAB")) PopupManager::ShowPopup(Make(name));
  PopupManager::ForceAddPopupsWithCloseCurrent({Make('X'), Make('Y')}, false);
  EXPECT_EQ(Finish(), "(D-(XYDAB)");
}
TEST_F(Popups, ARoutineLeftBehindChangesNothing) {
  const auto old = Make('A');
  PopupManager::ShowPopup(old);
  PopupManager::ClearPopupQueue();
  PopupManager::ShowPopup(Make('B'));
  old->result.Complete();
  RunFor(.2);
  EXPECT_TRUE(PopupManager::IsActive());
  EXPECT_EQ(Finish(), "(A(B)");
}
TEST_F(Popups, HintsWaitForDialogsAndForEachOther) {
  const auto say = [](char name) {
    PopupManager::ShowHint([name] {
      shown += name;
      return name == '0' ? nullptr : &engine::TheWorld().Add(std::string(1, name));
    });
  };
  const auto end = [](const char* name) {
    engine::TheWorld().Find(name)->Destroy();
    RunFor(.2);
  };
  PopupManager::ShowPopup(Make('A'));
  for (char name : std::string("x0yz")) say(name);
  PopupManager::ShowPopup(Make('B'));
  EXPECT_EQ(Finish(), "(AB)x");
  end("x");
  PopupManager::ShowPopup(Make('C'));
  end("y");
  EXPECT_EQ(shown, "(AB)x0y(C") << "a dialog is open again";
  EXPECT_EQ(Finish(), "(AB)x0y(C)z");
}
TEST_F(Popups, AFailingOrDestroyedDialogStallsNobody) {
  Log::SetListener([](LogKind, const std::string&) {});
  engine::Object& dialog = engine::TheWorld().Add("dialog");
  const auto gone = Make('G');
  gone->result = WaitForDialogResult(dialog);
  PopupManager::ShowPopup(Make('!'));
  PopupManager::ShowPopup(gone);
  RunFor(.2);
  dialog.Destroy();
  RunFor(.2);
  EXPECT_EQ(shown, "(!G)");
  Log::SetListener({});
}
// Quick fingers start a game while a dialog of the lobby still closes: nobody answers it any more.
TEST_F(Popups, EndWithTheSceneThatTheyOpenedIn) {
  engine::TheWorld().makeScene = [](auto&) { return std::make_unique<engine::Object>("scene"); };
  PopupManager::ShowPopup(Make('L'));
  PopupManager::ShowPopup(Make('T'));
  engine::TheWorld().Load("table").Forget();
  RunFor(.2);
  EXPECT_EQ(shown, "(LT");
  EXPECT_TRUE(PopupManager::IsActive()) << "the second one has opened at the table";
}

// A tap on a card begins a game while the lobby still has things to say, one of which never ends.
TEST_F(Popups, OfTheLobbyRestWhileAGameIsOn) {
  auto& application = *new AppController;
  application.Initialize().Forget();
  application.UpdateCurrentState(ApplicationState::MainMenu);
  for (auto& entry : {Make('A', 1), Make('B', 2)}) entry->Initialize(manager);
  PopupManager::StartQueuePopup();
  RunFor(.2);
  EXPECT_EQ(shown, "(A");
  application.UpdateCurrentState(ApplicationState::GameInProgress);
  PopupManager::ShowPopup(Make('G'));
  RunFor(.2);
  EXPECT_EQ(shown, "(AG");
  EXPECT_EQ(Finish(), "(AG)");
  application.UpdateCurrentState(ApplicationState::MainMenu);
  PopupManager::StartQueuePopup();
  EXPECT_EQ(Finish(), "(AG)(B)");
}

TEST(EarlyPopups, WaitForTheService) {
  PopupManager::ShowPopup(Make('E'));
  EXPECT_EQ(shown, "");
  (new PopupManager)->Initialize().Forget();
  EXPECT_EQ(shown, "E");
}
}
