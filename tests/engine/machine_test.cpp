#include "engine/machine.hpp"

#include "engine/animation.hpp"
#include "engine/template.hpp"
#include "engine/tween.hpp"
#include "tests/engine/run.hpp"

namespace engine {
static std::string told;
struct TellState : StateBehaviour {
  std::string word;
  float last = 0;
  FIELDS(StateBehaviour, word)
  void Entered(Machine&) override { told += word + "+ "; }
  void Left(Machine&) override { told += word + "- "; }
  void Updated(Machine& machine) override { last = machine.Phase(); }
};
REGISTER(TellState)
struct Caller : Component {
  FIELDS(Component, go, &Caller::First, &Caller::Last)
  Trigger go;
  void First() { told += "first "; }
  void Last() { told += "last "; }
};
REGISTER(Caller)

static const char* kView = R"(view Caller
Part  size=10,10
states
  Rest   on go Moves  when far Away
  Moves  plays move  does TellState word=moves  then unless far Rest  then Away
  Away   does TellState word=away  unless far Rest
  always on Reset Rest
clip move 1
  Part  x 0 > 100
  Part  alpha 1 > .5@.5 > 1
  call First at 0
  call Last at end
)";

class MachineTest : public testing::Test {
 protected:
  MachineTest() : object((AddView("MachineView", kView), Open("MachineView"))) {}
  Object& object;
  Machine& machine = *object.Get<Machine>();
  void SetUp() override { told.clear(); }
};

TEST_F(MachineTest, TriggersStaySetUntilAStateUsesThem) {
  EXPECT_EQ(machine.State(), "Rest");
  machine.Set("go");
  RunFor(.5);
  EXPECT_EQ(machine.State(), "Moves");
  EXPECT_NEAR(machine.Phase(), .5, .02);
  EXPECT_NEAR(object.Find("Part")->shift.x, 50, 2);
  machine.Set("go");  // kept until it rests again
  RunFor(.6);
  EXPECT_EQ(machine.State(), "Moves");
  machine.Set("go");
  machine.Reset("go");
  RunFor(2);
  EXPECT_EQ(machine.State(), "Rest");
  EXPECT_EQ(told, "moves+ first last moves- moves+ first last moves- ");
}

TEST_F(MachineTest, NoClipEventIsLostInLongFrames) {
  TheClock().SetScale(10);
  machine.Set("go");
  machine.Set("far", true);
  RunFor(.5, .25);
  EXPECT_EQ(told, "moves+ first last moves- away+ ");
  EXPECT_EQ(machine.State(), "Away");
  EXPECT_EQ(object.Find("Part")->shift.x, 100);
}

TEST_F(MachineTest, StatesArePlayedPosedAndStartedAgain) {
  machine.Play("Moves", .5);
  EXPECT_EQ(object.Find("Part")->shift.x, 50);
  EXPECT_THROW(machine.Play("Nowhere"), std::invalid_argument);
  object.SetActive(false);
  EXPECT_EQ(machine.State(), "");
  object.SetActive(true);
  EXPECT_EQ(machine.State(), "Rest");
  machine.Play("Away");
  machine.Set("far", true);
  RunFor(3);
  EXPECT_GT(machine.Phase(), 3);
  machine.Set("Reset");
  RunFor(.01);
  EXPECT_EQ(machine.State(), "Away");  // Rest, and on again: far still holds
}

TEST_F(MachineTest, AnotherTemplatesStatesReplaceItsOwn) {
  AddView("OtherStates", "part\nstates\n  Jump  plays jump\nclip jump .5\n  Part y 0 > 10\n");
  machine.Use("OtherStates");
  EXPECT_EQ(machine.State(), "Jump");
  RunFor(1);
  EXPECT_EQ(object.Find("Part")->shift.y, 10);
}

TEST(Tween, EndsOnceOnItsGoalAndSilentlyWithItsObject) {
  Object& o = TheWorld().Add("o");
  int ends = 0;
  auto tween = Move(o, {100, 50}, .25).Eased(Ease::Back).Then([&] { ++ends; });
  RunFor(.1);
  EXPECT_TRUE(tween.Running());
  EXPECT_GT(o.place.pos.x, 30);
  tween.Complete();
  EXPECT_EQ(o.place.pos, (Vec{100, 50}));
  RunFor(1);
  tween.Complete();
  EXPECT_EQ(ends, 1);
  Fade(o, 0, .5).Then([&] { ++ends; });
  Turn(o, 90, .5).Then([&] { ++ends; });
  StopTweens(o);
  Scale(o, 2, .5).Then([&] { ++ends; });
  o.Destroy();
  RunFor(1);
  EXPECT_EQ(ends, 1);
}

TEST(Tween, SequencesLoseNoTime) {
  Object& o = TheWorld().Add("o");
  double ended = 0;
  const double start = TheClock().Now();
  std::string order;
  InOrder({MoveX(o, 10, .25).Then([&] { order += "a"; }), Pause(.25),
           Together({MoveX(o, 0, .5), Fade(o, .5, .25).After(.1).Then([&] { order += "b"; })})})
      .Then([&] { ended = TheClock().Now() - start; });
  RunFor(2, .1);
  EXPECT_NEAR(ended, 1, .001);
  EXPECT_EQ(order, "ab");
  EXPECT_EQ(o.place.pos.x, 0);
  EXPECT_EQ(o.alpha, .5f);
}

TEST(Tween, RepeatsForthAndBack) {
  Object& o = TheWorld().Add("o");
  MoveX(o, 10, .1).Eased(Ease::Linear).Repeat(2, true);
  RunFor(.1, .05);
  EXPECT_NEAR(o.place.pos.x, 10, .1);
  RunFor(.2, .05);
  EXPECT_EQ(o.place.pos.x, 0);
  auto pulse = InOrder({Scale(o, 2, .1), Scale(o, 1, .1)}).Repeat(0);
  RunFor(1, .05);
  EXPECT_TRUE(pulse.Running());
  RunFor(.1, .05);
  EXPECT_NEAR(o.scale, 2, .1);
  o.Destroy();
  RunFor(.3, .05);
  EXPECT_FALSE(pulse.Running());
}

static Routine Follow(Object& o, std::string& log) {
  co_await MoveX(o, 5, .1);
  log += "moved ";
  co_await MoveX(o, 9, 100);
  log += "stopped";
}
TEST(Tween, RoutinesAwaitThem) {
  Object& o = TheWorld().Add("o");
  std::string log;
  SharedHost().StartRoutine(Follow(o, log));
  RunFor(.2);
  EXPECT_EQ(log, "moved ");
  StopTweens(o);
  RunFor(.1);
  EXPECT_EQ(log, "moved stopped");
}
}
