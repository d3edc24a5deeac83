#include "base/random.hpp"
#include "tests/engine/run.hpp"
#include "ui/particles/_Particle.hpp"

namespace cribbage {
constexpr double kStep = .02;

struct UiParticles : testing::Test {
  Object& parent = engine::TheWorld().Add("parent");
  std::vector<_Particle*> Emit(const std::function<void(_ParticleSystem&)>& set, int count = 1) {
    Object& emitter = parent.AddChild("emitter");
    emitter.place.size = {400, 200};
    emitter.SetActive(false);
    auto& system = emitter.Add<_ParticleSystem>();
    system._ParticleSprite = {{"star"}};
    system._MaxParticles = count;
    set(system);
    emitter.SetActive(true);
    RunFor(.001, .001);  // its first frame, without a step
    std::vector<_Particle*> all;
    for (auto& particle : system.Party()) all.push_back(particle.Get());
    return all;
  }
  void Steps(int count) { RunFor(count * kStep, kStep); }
};

TEST_F(UiParticles, FallFasterWithEveryStepFromHalfTheirGravity) {
  auto* p = Emit([](auto& s) { s._Gravity = {0, -10, 0}, s._Life = 2; })[0];
  Steps(1);
  EXPECT_FLOAT_EQ(p->_gravity.y, -5.25f);
  Steps(1);
  EXPECT_FLOAT_EQ(p->_gravity.y, -5);  // a new life
}

TEST_F(UiParticles, LiveAsLongAsToldAndThenBeginAnew) {
  auto* p = Emit([](auto& s) { s._Life = 50, s._Speed = 100, s._Delta = {1, 0, 0}; })[0];
  Steps(49);
  EXPECT_NEAR(p->position.x, 98, .01f);
  Steps(1);
  EXPECT_FLOAT_EQ(p->position.x, 0);
  auto* forever = Emit([](auto& s) { s._Speed = 100, s._Delta = {1, 0, 0}; })[0];
  Steps(500);
  EXPECT_NEAR(forever->position.x, 1000, .1f);
}

TEST_F(UiParticles, FadeInToTheirColourAndOutOfTheirLife) {
  auto* p = Emit([](auto& s) { s._FadeIn = 10, s._FadeOutDelay = 5, s._FadeOut = 25; })[0];
  EXPECT_EQ(p->_colour.a, 0);
  Steps(1);
  EXPECT_NEAR(p->_colour.a, .2f, .001f);
  Steps(22);
  EXPECT_GT(p->_colour.a, .98f);
  Steps(6);
  EXPECT_LT(p->_colour.a, 1);
  Steps(8);
  EXPECT_LT(p->_colour.a, .5f);
}

TEST_F(UiParticles, OfABurstLiveOnce) {
  const Ref<_Particle> p = Emit([](auto& s) { s._Burst = true, s._Life = 3, s._RandomStart = 100; })[0];
  Steps(2);
  EXPECT_TRUE(p);
  Steps(1);
  EXPECT_FALSE(p);
}

TEST_F(UiParticles, StartInGroupsAtOnePlace) {
  const auto all = Emit([](auto& s) { s._PopPop = 2, s._UseFullView = true; }, 9);
  std::map<float, int> places;
  for (auto* p : all) ++places[p->position.x];
  EXPECT_GE(places.size(), 3u);
  for (auto& [x, count] : places) EXPECT_LE(count, 3);
}

TEST_F(UiParticles, EndWithTheirEmitter) {
  const Ref<_Particle> p = Emit([](auto&) {}, 5)[4];
  parent.Find("emitter")->SetActive(false);
  EXPECT_FALSE(p);
  EXPECT_TRUE(Emit([](auto&) {}, 0).empty());
}
}
