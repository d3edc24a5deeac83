#include "engine/routine.hpp"

#include "tests/engine/run.hpp"

namespace engine {
static std::vector<std::string> steps;
static Routine Steps() {
  steps.push_back("start");
  co_await NextFrame();
  steps.push_back("frame");
  co_await EndOfFrame();
  steps.push_back("end of frame");
  co_await Seconds(.5);
  steps.push_back("seconds");
}

TEST(Routine, RunsAtOnceToItsFirstWait) {
  const auto handle = SharedHost().StartRoutine(Steps());
  EXPECT_EQ(steps.size(), 1u);
  TheWorld().Step(.1);
  EXPECT_EQ(steps.size(), 3u);
  TheClock().SetScale(.5);
  RunFor(.8, .1);
  EXPECT_TRUE(handle.Running());
  RunFor(.3, .1);
  EXPECT_FALSE(handle.Running());
  EXPECT_EQ(steps.back(), "seconds");
}

static Routine Holding(std::shared_ptr<int> held) {
  co_await Until([held] { return *held > 100; });
}
static Routine Outer(std::shared_ptr<int> held) {
  co_await Holding(held);
  ++*held;
}

TEST(Routine, EndsWithItsOwnerOrItsActivity) {
  struct Host : Component {};
  auto held = std::make_shared<int>(0);
  Object& o = TheWorld().Add("o");
  auto& host = o.Add<Host>();
  host.StartRoutine(Outer(held));
  TheWorld().Step(.1);
  EXPECT_GT(held.use_count(), 1);
  o.SetActive(false);
  EXPECT_EQ(held.use_count(), 1);
  o.SetActive(true);
  host.StartRoutine(Outer(held));
  o.Destroy();
  EXPECT_EQ(held.use_count(), 1);
  TheWorld().Step(.1);
}

struct Stopper : Component {
  int reached = 0;
  Routine StopSelf() {
    reached = 1;
    StopAllRoutines();
    reached = 2;
    co_await NextFrame();
    reached = 3;
  }
  Routine StopOtherLater(RoutineHandle other) {
    co_await NextFrame();
    other.Stop();
  }
  Routine Follow(RoutineHandle other) {
    co_await other.Ended();
    reached += 10;
  }
};

TEST(Routine, StopsFromInsideAndOutsideAndTellsThoseWhoWait) {
  auto& s = TheWorld().Add("o").Add<Stopper>();
  s.StartRoutine(s.StopSelf());
  RunFor(.1);
  EXPECT_EQ(s.reached, 2);
  s.reached = 0;
  const auto waiting = s.StartRoutine(Holding(std::make_shared<int>(0)));
  s.StartRoutine(s.Follow(waiting));
  s.StartRoutine(s.Follow(waiting));
  s.StartRoutine(s.StopOtherLater(waiting));
  RunFor(.1);
  EXPECT_EQ(s.reached, 20);
}

static Routine Failing() {
  co_await NextFrame();
  throw std::runtime_error("broken");
}
static Routine Catching(std::string& caught) {
  try {
    co_await Failing();
  } catch (const std::exception& error) {
    caught = error.what();
  }
  co_await Until([]() -> bool { throw std::runtime_error("bad condition"); });
}

TEST(Routine, FailuresReachTheAwaiterOrTheLogOnce) {
  std::vector<std::string> lines;
  Log::SetListener([&](LogKind, const std::string& line) { lines.push_back(line); });
  std::string caught;
  SharedHost().StartRoutine(Catching(caught));
  SharedHost().StartRoutine(Failing());
  RunFor(.2);
  EXPECT_EQ(caught, "broken");
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_NE((lines[0] + lines[1]).find("bad condition"), std::string::npos);
  Log::SetListener({});
}

static Routine Deep(int depth) {
  if (depth > 0) co_await Deep(depth - 1);
}
static Routine ManyChildren(int& sum) {
  for (int i = 0; i < 100000; ++i) {
    co_await Deep(1);
    ++sum;
  }
}
TEST(Routine, ChildrenThatFinishAtOnceKeepTheStackFlat) {
  int sum = 0;
  SharedHost().StartRoutine(ManyChildren(sum));
  EXPECT_EQ(sum, 100000);
}

static Routine WaitForever() {
  co_await Until([] { return false; });
}

TEST(Routine, EveryWaitHasAName) {
  struct Host : Component {};
  auto& host = TheWorld().Add("table").AddChild("hand").Add<Host>();
  host.StartRoutine(WaitForever());
  RunFor(1, .5);
  const auto waits = TheScheduler().WaitsNow();
  ASSERT_EQ(waits.size(), 1u);
  EXPECT_EQ(waits[0].what, "a condition");
  EXPECT_NE(waits[0].where.find("routine_test.cpp:"), std::string::npos);
  EXPECT_EQ(waits[0].owner, "table/hand");
  EXPECT_EQ(waits[0].seconds, 1);
}

static Task<int> Later(int value) {
  co_await Seconds(.1);
  if (value < 0) throw std::runtime_error("negative");
  co_return value;
}
static Task<int> Sum() {
  const int a = co_await Later(1);
  const int b = co_await Finished(2);
  co_return a + b;
}

TEST(Task, RunsWithoutAnAwaiterAndGivesItsResultToAll) {
  auto sum = Sum();
  EXPECT_FALSE(sum.Done());
  RunUntil([&] { return sum.Done(); });
  EXPECT_EQ(sum.Result(), 3);
  EXPECT_EQ(sum.Result(), 3);
}

static Task<> Wrapped(int value) { co_await Later(value); }

TEST(Task, SeveralEndTogetherWithTheFirstFailureInTheirOrder) {
  std::vector<std::string> lines;
  Log::SetListener([&](LogKind, const std::string& line) { lines.push_back(line); });
  Completion<> slow, failing;
  auto all = WhenAll({Wrapped(1), slow.Get(), failing.Get(), Wrapped(-1)});
  failing.Fail(std::make_exception_ptr(std::runtime_error("first")));
  RunFor(1);
  EXPECT_FALSE(all.Done());
  slow.Set();
  RunFor(.1);
  ASSERT_TRUE(all.Failed());
  try {
    all.Result();
  } catch (const std::exception& error) {
    EXPECT_STREQ(error.what(), "first");
  }
  EXPECT_TRUE(lines.empty());
  Wrapped(-1).Forget();
  RunFor(1);
  EXPECT_EQ(lines.size(), 1u);  // nobody awaits it: its failure is logged
  Log::SetListener({});
}

struct Asker : Component {
  Task<int> Ask() {
    co_await Until([] { return false; });
    co_return 1;
  }
};
static Routine AwaitAnswer(Task<int> answer, std::string& outcome) {
  try {
    co_await answer;
  } catch (const Cancelled&) {
    outcome = "cancelled";
  }
}

TEST(Task, WhoeverWaitsForADestroyedComponentGoesOn) {
  Object& o = TheWorld().Add("o");
  std::string destroyed, dropped;
  SharedHost().StartRoutine(AwaitAnswer(o.Add<Asker>().Ask(), destroyed));
  SharedHost().StartRoutine(AwaitAnswer(Completion<int>().Get(), dropped));
  o.Destroy();
  RunFor(.1);
  EXPECT_EQ(destroyed, "cancelled");
  EXPECT_EQ(dropped, "cancelled");
}

TEST(Task, WorkersAnswerOnTheMainThread) {
  const auto here = std::this_thread::get_id();
  auto work = Background([here] { return std::this_thread::get_id() != here; });
  auto failing = Background([] { throw std::runtime_error("worker"); });
  RunInRealTime([&] { return work.Done() && failing.Done(); });
  EXPECT_TRUE(work.Result());
  EXPECT_THROW(failing.Result(), std::runtime_error);
}
}
