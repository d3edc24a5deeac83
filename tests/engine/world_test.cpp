#include "engine/world.hpp"

#include "tests/engine/run.hpp"

namespace engine {
static std::string told;

struct Teller : Component {
  std::string id = "?";
  explicit Teller(std::string id) : id(std::move(id)) {}
  void Say(const char* what) { told += id + what + " "; }
  void Created() override { Say("+"); }
  void Enabled() override { Say("e"); }
  void FirstFrame() override { Say("1"); }
  void Frame() override { Say("f"); }
  void LateFrame() override { Say("l"); }
  void Disabled() override { Say("d"); }
  void Destroyed() override { Say("-"); }
};

static std::string Told() { return std::exchange(told, {}); }

TEST(World, ComponentsLiveInOneOrder) {
  auto tree = std::make_unique<Object>("parent");
  tree->Add<Teller>("P");
  Object& child = tree->AddChild("child");
  child.Add<Teller>("C");
  EXPECT_EQ(Told(), "");
  Object& parent = TheWorld().Add(std::move(tree));
  EXPECT_EQ(Told(), "C+ P+ Pe Ce ");
  parent.Get<Teller>()->id = "p";  // the creator's fields are there in the first frame
  TheWorld().Step(.1);
  EXPECT_EQ(Told(), "p1 C1 pf Cf pl Cl ");
  parent.SetActive(false);
  EXPECT_EQ(Told(), "Cd pd ");
  TheWorld().Step(.1);
  parent.SetActive(true);
  TheWorld().Step(.1);
  EXPECT_EQ(Told(), "pe Ce pf Cf pl Cl ");
  parent.Destroy();
  EXPECT_EQ(Told(), "");
  TheWorld().Step(.1);
  EXPECT_EQ(Told(), "Cd pd C- p- ");
}

TEST(World, InactivePartsAreCreatedWhenFirstActivated) {
  auto tree = std::make_unique<Object>("parent");
  Object& child = tree->AddChild("child");
  child.SetActive(false);
  child.Add<Teller>("C");
  TheWorld().Add(std::move(tree));
  EXPECT_EQ(Told(), "");
  child.SetActive(true);
  EXPECT_EQ(Told(), "C+ Ce ");
  child.SetActive(false), child.SetActive(true);
  EXPECT_EQ(Told(), "Cd Ce ");
}

TEST(World, DestroyedObjectsAreAbsentAtOnceButTheirMethodGoesOn) {
  struct Suicide : Component {
    int after = 0;
    void Frame() override {
      Owner().Destroy();
      after = 1;
    }
  };
  Object& o = TheWorld().Add("o");
  auto& component = o.Add<Suicide>();
  o.Add<Teller>("T");
  Ref<Suicide> ref(component);
  Ref<Object> object(o);
  bool absentInFrame = false;
  auto watch = TheWorld().animate.Subscribe([&] { absentInFrame = !ref && !object && !TheWorld().Find("o"); });
  Told();
  TheWorld().Step(.1);
  EXPECT_TRUE(absentInFrame);
  EXPECT_EQ(Told(), "T1 Td T- ");  // no frame after its end
  EXPECT_THROW(*ref, std::runtime_error);
}

TEST(World, FixedStepsFollowGameTime) {
  struct Counter : Component {
    int steps = 0;
    void FixedStep() override { ++steps; }
  };
  auto& counter = TheWorld().Add("o").Add<Counter>();
  RunFor(1, .1);
  EXPECT_EQ(counter.steps, 50);
  TheClock().SetScale(0);
  RunFor(1, .1);
  EXPECT_EQ(counter.steps, 50);
  TheClock().SetScale(10);
  RunFor(.1, .1);
  EXPECT_EQ(counter.steps, 100);
}

TEST(World, AFailingMethodStopsNobodyElse) {
  struct Thrower : Component {
    void Created() override { throw std::runtime_error("created"); }
    void Frame() override { throw std::runtime_error("frame"); }
  };
  std::vector<std::string> lines;
  Log::SetListener([&](LogKind, const std::string& line) { lines.push_back(line); });
  Object& o = TheWorld().Add("o");
  o.Add<Thrower>();
  o.Add<Teller>("T");
  TheWorld().Step(.1);
  EXPECT_EQ(Told(), "T+ Te T1 Tf Tl ");
  EXPECT_EQ(lines.size(), 2u);
  Log::SetListener({});
}

static std::unique_ptr<Object> TellingScene(const std::string& name) {
  if (name == "none") return nullptr;
  auto root = std::make_unique<Object>(name);
  root->AddChild("thing").Add<Teller>(name);
  return root;
}

TEST(World, ScenesReplaceEachOtherInOrder) {
  TheWorld().makeScene = TellingScene;
  TheWorld().Keep(TheWorld().Add("survivor"));
  auto a = TheWorld().Load("A"), b = TheWorld().Load("B"), none = TheWorld().Load("none");
  EXPECT_EQ(Told(), "");
  TheWorld().Step(.1);
  EXPECT_EQ(Told(), "A+ Ae A1 Af Al ");
  EXPECT_TRUE(a.Done() && !b.Done());
  TheWorld().Step(.1);
  EXPECT_EQ(Told(), "B+ Be B1 Bf Bl Ad A- ");
  EXPECT_TRUE(b.Done());
  TheWorld().Step(.1);
  EXPECT_TRUE(none.Failed());
  EXPECT_THROW(none.Result(), std::runtime_error);
  EXPECT_EQ(TheWorld().ActiveScene(), "B");
  EXPECT_TRUE(TheWorld().Find("survivor"));
  auto added = TheWorld().Load("C", true);
  RunUntil([&] { return added.Done(); });
  EXPECT_TRUE(TheWorld().IsLoaded("B") && TheWorld().IsLoaded("C"));
  EXPECT_EQ(TheWorld().Roots().size(), 1u);
  TheWorld().Unload("C").Forget();
  RunFor(.1);
  EXPECT_EQ(TheWorld().ActiveScene(), "B");
}

TEST(World, SearchesKnowDepthActivityAndParents) {
  Object& a = TheWorld().Add("a");
  Object& hidden = a.AddChild("hidden");
  hidden.Add<Teller>("hidden");
  hidden.SetActive(false);
  Object& b = a.AddChild("b");
  Object& deep = b.AddChild("deep");
  deep.Add<Teller>("deep");
  b.Add<Teller>("b");
  EXPECT_EQ(a.GetInChildren<Teller>()->id, "b");
  EXPECT_EQ(a.GetInChildren<Teller>(true)->id, "hidden");
  EXPECT_EQ(a.GetAllInChildren<Teller>(true).size(), 3u);
  EXPECT_EQ(deep.GetInParents<Teller>()->id, "deep");
  EXPECT_EQ(a.Find("b/deep"), &deep);
  EXPECT_EQ(TheWorld().FindFirst<Teller>()->id, "b");
  deep.SetParent(a);
  deep.MoveTo(0);
  EXPECT_EQ(a.Children()[0].get(), &deep);
  EXPECT_THROW(a.SetParent(deep), std::logic_error);
}

TEST(World, TheApplicationsStateReachesComponents) {
  struct Listener : Component {
    std::string heard;
    void Paused(bool background) override { heard += background ? "pause " : "back "; }
    void Quitting() override { heard += "quit"; }
  };
  auto& listener = TheWorld().Add("o").Add<Listener>();
  TheWorld().SendPause(true);
  TheWorld().SendPause(false);
  TheWorld().SendQuit();
  EXPECT_EQ(listener.heard, "pause back quit");
}
}
