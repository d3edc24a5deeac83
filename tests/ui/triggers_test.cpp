#include "app/NotificationManager.hpp"
#include "engine/robot.hpp"
#include "tests/engine/run.hpp"
#include "ui/PresentableCanvas.hpp"
#include "ui/TriggerComponents.hpp"
#include "ui/particles/EffectOrder.hpp"

namespace cribbage {
// A machine that counts with its states how often it heard "Go".
struct Triggers : testing::Test {
  Object& object = engine::Open("SampleMachine");
  Machine& machine = *object.Get<Machine>();
};

TEST_F(Triggers, ANotificationMovesTheStatesOnceOrAlways) {
  for (bool once : {false, true}) {
    machine.Play("Zero");
    Object& other = object.AddChild("listener");
    auto& part = object.Add<SetTriggerOnNotification>();
    part.notificationName = "heard", part.triggerName = "Go", part.oneTimeOnly = once;
    RunFor(.1);
    for (int i = 0; i < 2; ++i) NotificationManager::PostNotification({}, NotificationName("heard")), RunFor(.1);
    EXPECT_EQ(machine.State(), once ? "One" : "Two");
    part.DestroyComponent();
    other.Destroy();
    RunFor(.1);
  }
}

TEST_F(Triggers, AButtonMovesTheStatesAfterItsDelay) {
  object.Add<Canvas>();
  auto& button = object.AddChild("Press").Add<Button>();
  auto& part = button.Owner().Add<ButtonAnimationTrigger>();
  part.triggerName = "Go", part.delay = .5f;
  engine::Robot robot;
  robot.Wait(.1);
  robot.Press("Press");
  robot.Wait(.4);
  EXPECT_EQ(machine.State(), "Zero");
  robot.Wait(.2);
  EXPECT_EQ(machine.State(), "One");
}

TEST(EffectOrders, FollowTheCanvases) {
  Object& root = engine::TheWorld().Add("root");
  auto& canvas = root.Add<Canvas>();
  canvas.order = 5, canvas.layer = 20;
  Object& image = root.AddChild("image");
  image.Add<Picture>();
  Object &behind = image.AddChild("behind"), &front = image.AddChild("front");
  behind.Add<engine::Particles>(), front.Add<engine::Particles>();
  behind.Add<SortParticlesBehindParent>(), front.Add<BringParticleToFront>();
  RunFor(.1);
  EXPECT_EQ(behind.Get<Canvas>()->order, 4);
  EXPECT_EQ(behind.Get<Canvas>()->layer, 20);
  EXPECT_EQ(front.Get<Canvas>()->order, LayerOrderTracker::lastOrderInLayer);
}

TEST(ParticlePull, DrawsInWhatIsAboutToEnd) {
  Object &object = engine::TheWorld().Add("effect"), &target = engine::TheWorld().Add("target");
  target.place.pos = {300, 0};
  auto& effect = object.Add<engine::Particles>();
  effect.plays = false;
  engine::Particle young, old;
  young.life = 10, old.life = .5f;
  effect.Live() = {young, old};
  auto& pull = object.Add<ParticleMoveToPosition>();
  pull.Target = target, pull.delay = 1;
  RunFor(.02, .02);
  EXPECT_EQ(effect.Live().at(0).at.x, 0);
  EXPECT_NEAR(effect.Live().at(1).at.x, 12, .1f);  // 4 % of the way
}
}
