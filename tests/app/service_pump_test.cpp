#include "app/ComponentManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/Singletons.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
struct CountedService : IUpdatableService {
  int updates = 0;
  bool fails = false;
  void Update() override {
    ++updates;
    if (fails) throw std::runtime_error("update");
  }
};

TEST(ServicePump, RunsEachServiceOnceAFrameAndAFailureStarvesTheLaterOnes) {
  SceneObjectCreator::AddComponentToNewSceneObject<ComponentManager>().Initialize();
  CountedService first, second;
  auto third = std::make_unique<CountedService>();
  EXPECT_TRUE(ComponentManager::TryAddServiceToList(first));
  EXPECT_TRUE(ComponentManager::TryAddServiceToList(second));
  EXPECT_TRUE(ComponentManager::TryAddServiceToList(*third));
  EXPECT_FALSE(ComponentManager::TryAddServiceToList(first));
  RunFor(.2, .1);
  second.fails = true;
  RunFor(.2, .1);
  EXPECT_EQ(first.updates, 4);
  EXPECT_EQ(third->updates, 2);
  second.fails = false;
  third.reset();
  RunFor(.1, .1);
  EXPECT_EQ(first.updates, 5);
}

TEST(ServicePump, TellsTheBusAboutTheBackground) {
  auto& pump = SceneObjectCreator::AddComponentToNewSceneObject<ComponentManager>("Pump");
  std::vector<bool> heard;
  NotificationManager::AddObserver(&pump, Notifications::ApplicationPauseState, [&](const Notification& n) {
    EXPECT_EQ(n.sender.As<ComponentManager>(), &pump);
    heard.push_back(*n.Data<bool>());
  });
  engine::TheWorld().SendPause(true);
  engine::TheWorld().SendPause(false);
  EXPECT_EQ(heard, (std::vector<bool>{true, false}));
}

struct OnlyOne : SingletonComponent<OnlyOne> {};

TEST(Singletons, OneComponentOutlivesScenes) {
  engine::TheWorld().makeScene = [](const std::string& name) {
    auto root = std::make_unique<engine::Object>(name);
    root->AddChild("another").Add<OnlyOne>();
    root->AddChild("sibling").Add<CoroutineHelper>();
    return root;
  };
  OnlyOne& first = OnlyOne::Instance();
  EXPECT_EQ(first.Owner().name, "OnlyOne");
  EXPECT_EQ(&OnlyOne::Instance(), &first);
  engine::Ref<OnlyOne> ref(first);
  for (auto* scene : {"A", "B"}) {
    auto loaded = engine::TheWorld().Load(scene);
    RunUntil([&] { return loaded.Done(); });
    RunFor(.1);
    EXPECT_EQ(&OnlyOne::Instance(), ref.Get());
    EXPECT_FALSE(engine::TheWorld().Find("another"));
  }
  EXPECT_EQ(CoroutineHelper::Instance().Owner().name, "sibling");
  ref->Owner().Destroy();
  EXPECT_NE(&OnlyOne::Instance(), &first);
}
}
