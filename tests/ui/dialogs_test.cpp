/*
 * Opens the dialogs in a live world and checks their answers, their stacking and their end. A
 * table pairs each way of showing a dialog with the buttons to press and the text its handlers
 * should leave behind, and several tests walk that same table. Handlers append to one shared
 * string, while a Ref to the dialog turns false once the dialog is gone, which is how the tests
 * see that it has ended.
 */
#include <gtest/gtest.h>

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "engine/input.hpp"
#include "engine/robot.hpp"
#include "table/lobby/ReviewMeCanvas.hpp"
#include "tests/engine/run.hpp"
#include "ui/ConfirmDialog.hpp"
#include "ui/DialogController.hpp"
#include "ui/ErrorCanvas.hpp"
#include "ui/HowToPlayBase.hpp"
#include "ui/InfoDialog.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
using Review = ReviewMeCanvas::ReviewResult;
// Shared by all tests here and not reset between them, so a test that compares it has to clear it
// first.
static std::string heard;

struct DialogCase {
  const char* name;
  std::function<PresentableCanvas&()> show;
  std::vector<const char*> presses;
  const char* heard;
};
// The lambdas return std::ref because a plain return would deduce a value type and try to copy the
// dialog; the wrapper converts to the PresentableCanvas& that show promises.
static const DialogCase dialogs[] = {
    {"info, first button",
     [] {
       return std::ref(InfoDialog::Show("T", "M", {{"A", [] { heard += "a"; }}}, {{"B", [] { heard += "b"; }}}));
     },
     {"PrimaryBtn"},
     "a"},
    {"info, second button",
     [] {
       return std::ref(InfoDialog::Show("T", "M", {{"A", {}}}, {{"B", [] { heard += "b"; }}}));
     },
     {"SecondaryBtn"},
     "b"},
    {"info, button without action", [] { return std::ref(InfoDialog::ShowLegacy("T", "M")); }, {"PrimaryBtn"}, ""},
    {"error", [] { return std::ref(ErrorCanvas::Show("M", [] { heard += "e"; })); }, {"Close"}, "e"},
    {"confirmed",
     [] { return std::ref(ConfirmDialog::Show([](bool yes) { heard += yes ? "yes" : "no"; })); },
     {"Confirm"},
     "yes"},
    {"cancelled",
     [] { return std::ref(ConfirmDialog::Show([](bool yes) { heard += yes ? "yes" : "no"; })); },
     {"Cancel"},
     "no"},
    {"happy",
     [] { return std::ref(ReviewMeCanvas::Show([](Review r) { heard += char('0' + int(r)); })); },
     {"Fun", "Rate"},
     "0"},
    {"unhappy",
     [] { return std::ref(ReviewMeCanvas::Show([](Review r) { heard += char('0' + int(r)); })); },
     {"NoFun", "NoSurvey"},
     "3"},
};

TEST(Dialogs, AreAnsweredByTheirButtonsOnce) {
  engine::Robot robot;
  for (double speed : {1, 10})
    for (auto& test : dialogs) {
      SCOPED_TRACE(test.name);
      engine::TheClock().SetScale(speed);
      heard.clear();
      const Ref<PresentableCanvas> dialog(test.show());
      for (auto* button : test.presses) robot.WaitFor(button), robot.Wait(.3), robot.Press(button);
      // Comparing only after the dialog has gone also catches a late second call: a handler run
      // twice would leave "aa" instead of "a".
      robot.WaitUntil([&] { return !dialog; });
      EXPECT_EQ(heard, test.heard);
    }
}

TEST(Dialogs, CanBeTornDownInTheMiddleOfTheirAnimation) {
  for (auto& test : dialogs)
    for (double at : {0., .1, .3}) {
      const Ref<PresentableCanvas> dialog(test.show());
      // At 0 no time has passed since the dialog was shown; the later moments are meant to fall
      // within its opening.
      RunFor(at);
      dialog->Owner().Destroy();
      RunFor(.1);
      EXPECT_FALSE(dialog) << test.name;
    }
}

TEST(Dialogs, MayBeDismissedBeforeTheirFirstFrame) {
  for (auto& test : dialogs) {
    const Ref<PresentableCanvas> dialog(test.show());
    dialog->Dismiss();
    RunFor(1);
    EXPECT_FALSE(dialog) << test.name;
  }
}

TEST(Dialogs, AnInfoDialogShowsOnlyTheButtonsItHas) {
  auto& dialog = InfoDialog::Show("T", "M", {}, {{"B", {}}});
  RunFor(.1);
  EXPECT_FALSE(dialog.Owner().Find("PrimaryBtn")->Active());
  EXPECT_TRUE(dialog.Owner().Find("SecondaryBtn")->Active());
  // The spacer goes too when only one button is left.
  EXPECT_FALSE(dialog.Owner().Find("Spacer")->Active());
}

TEST(Dialogs, StackInTheOrderTheyWereOpenedWithErrorsOnTop) {
  const auto order = [](PresentableCanvas& dialog) { return dialog.Owner().Get<Canvas>()->order; };
  // The error is opened first, so its place on top can't come from its turn: the two later dialogs
  // get 101 and 102 and still lie below it.
  auto& error = ErrorCanvas::Show("M");
  auto& first = InfoDialog::ShowLegacy("T", "M");
  auto& second = *ActivityOverlay::Show();
  EXPECT_EQ(order(first), 101);
  EXPECT_EQ(order(second), 102);
  EXPECT_GT(order(error), 400);
}

TEST(Dialogs, KeepTheBackKeyFromWhatLiesBelow) {
  heard.clear();
  ConfirmDialog::Show([](bool yes) { heard += yes ? "yes" : "no"; });
  auto overlay = ActivityOverlay::Show();
  RunFor(1);
  // Back reports the key as handled, yet the confirm dialog hears nothing, because the overlay
  // above it swallows the key. Once the overlay is gone the same key answers "no".
  EXPECT_TRUE(engine::TheInput().Back());
  EXPECT_EQ(heard, "");
  overlay->Dismiss();
  RunFor(.1);
  EXPECT_TRUE(engine::TheInput().Back());
  RunFor(1);
  EXPECT_EQ(heard, "no");
}

TEST(Dialogs, TheErrorsHandlerHearsOfAnyEnd) {
  heard.clear();
  ErrorCanvas::Show("M", [] { heard += "e"; });
  // Loading another scene ends the dialog without a button press, and its handler must still run,
  // exactly once.
  engine::TheWorld().Load("Backdrop").Forget();
  RunFor(.2);
  EXPECT_EQ(heard, "e");
}

TEST(Dialogs, HowToPlayTellsWhenItStartsToCloseAndWhenItHasGone) {
  auto dialog = Ref<HowToPlayBase>(engine::Open<HowToPlayBase>("SampleHowToPlay"));
  heard.clear();
  // This handler runs twice for one closing, so whatever is put here has to stand a second call.
  dialog->completionHandler = [] { heard += "h"; };
  engine::Robot robot;
  robot.WaitFor("Done");
  robot.Press("Done");
  EXPECT_EQ(heard, "h");
  robot.WaitUntil([&] { return !dialog; });
  EXPECT_EQ(heard, "hh");
}

TEST(Dialogs, ASceneDialogComesBackAfterEachDismissal) {
  auto& dialog = engine::Open<DialogController>("SampleSceneDialog");
  heard.clear();
  dialog.DialogFinished.Add(dialog, [] { heard += "f"; });
  // Otherwise the dialog couldn't be shown again in the second round.
  dialog.autoDestruct = false;
  RunFor(.1);
  EXPECT_FALSE(dialog.Owner().Find("Frame")->Active());
  for (int round = 1; round <= 2; ++round) {
    dialog.Show();
    RunFor(1);
    EXPECT_TRUE(dialog.Owner().Find("Frame")->Active());
    EXPECT_EQ(dialog.Owner().Find("Frame")->scale, 1);
    dialog.Dismiss();
    RunFor(1);
    dialog.DialogDismissed();  // a second report only leaves a warning
    // One 'f' per round: the string must be "f" and then "ff", so the extra DialogDismissed call
    // must not raise DialogFinished again.
    EXPECT_EQ(heard, std::string(size_t(round), 'f'));
  }
}
}
