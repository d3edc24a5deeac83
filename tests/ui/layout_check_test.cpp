#include <gtest/gtest.h>

#include "engine/blueprint.hpp"
#include "engine/check.hpp"
#include "engine/childrun.hpp"
#include "engine/layoutcheck.hpp"
#include "engine/template.hpp"
#include "engine/world.hpp"

namespace engine {
TEST(Views, FitEveryScreen) {
  for (auto& fault : CheckLayout()) ADD_FAILURE() << fault;
}

// Text under a picture, two texts over each other, one beside the frame, ivory on paper, an empty button, a row wider
// than the frame, a button that nobody listens to, no way out.
const char* const eightFaults = R"(view PopupFrame
in Frame
  Beside  Label style=heading size=300,80 pos=760,0 text="Beside"
in Body
  Under   Label style=body at=top-row height=80 text="Under a picture"
  Cover   Picture art=cards at=top size=420,110
  One     Label style=body at=middle-row height=80 text="One text"
  Other   Label style=body at=middle-row height=80 pos=0,12 text="Another text"
  Pale    Label style=body color=ivory at=bottom-row height=80 text="Ivory on paper"
in Buttons
  Empty   Button
  Deaf    PrimaryButton text="Nobody listens"
  Third   Button text="Wide"
  Last    Button text="Wider"
)";
TEST(Views, EightFaultsOfADialogAreFound) {
  AddView("Trial", eightFaults);
  auto found = CheckViews("Trial");
  for (auto& line : CheckLayout("Trial")) found.push_back(line);
  for (const char* fault :
       {"Trial:5: Trial/Frame/Body/Under: the text is covered: Under a picture",
        "Trial:7: Trial/Frame/Body/One: two texts lie over each other: One text / Another text",
        "Trial:3: Trial/Frame/Beside: the text stands outside 'Frame': Beside (on 1920x1080, 2400x1080)",
        "Trial:9: Trial/Frame/Body/Pale: the text is as pale as what lies below: Ivory on paper",
        "Trial:11: Trial/Frame/Buttons/Empty: is an empty button",
        "Trial:10: Trial/Frame/Buttons: its content is larger than its place: 1272x100 in 1000x160",
        "Trial:12: Trial/Frame/Buttons/Deaf: nobody listens to this button",
        "Trial:1: Trial: nothing closes it: neither the back key nor Empty, Deaf, Third, Last"})
    EXPECT_NE(std::find(found.begin(), found.end(), fault), found.end()) << fault << "\nbut\n"
                                                                         << fmt::format("{}", fmt::join(found, "\n"));
}

static std::string Interrupt(const std::string& view) {
  for (const int frames : {0, 1, 6, 20}) {
    const Ref<Object> root(ShowSample(view));
    for (int i = 0; i < frames; ++i) TheWorld().Step(.02);
    if (root) root->Destroy();
    for (int i = 0; i < 5; ++i) TheWorld().Step(.02);
  }
  return {};
}
TEST(Views, CanBeTornDownInTheMiddleOfTheirAnimation) {
  const auto views = CheckedViews({});
  InProcesses(
      views, [&](size_t i) { return Interrupt(views[i]); },
      [](size_t, const std::string& crash) { ADD_FAILURE() << crash; });
}
}
