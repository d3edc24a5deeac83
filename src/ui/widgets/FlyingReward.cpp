#include "ui/widgets/FlyingReward.hpp"

#include "base/random.hpp"
#include "engine/tween.hpp"

namespace cribbage {
REGISTER(FlyingReward)

// The place where something lands gives way a little.
static void Nod(Object& object, float rest) {
  constexpr float kMore = .16f;
  engine::Animate(object, .18, [&object, rest](float t) { object.scale = rest * (1 + kMore * 4 * t * (1 - t)); });
}

engine::Task<> FlyingReward::Fly(RewardFlight toFly) {
  constexpr int kMost = 14;
  constexpr float kAround = 130;
  constexpr double kStep = .05;
  flight = std::move(toFly);
  inAir = flight.amount;
  const int pieces = std::clamp(flight.amount, 1, kMost);
  const Vec from = flight.from ? flight.from->Position() : Owner().Position();
  const Vec goal = flight.to ? flight.to->Bounds().Center() : from;
  const float rest = flight.to ? flight.to->scale : 1;
  for (int i = 0; i < pieces; ++i) {
    auto& flying = engine::Make<Picture>(piece.name, Owner());
    flying.art.name = flight.art;
    Object& object = flying.Owner();
    object.SetPosition(from);
    object.scale = 0;
    const Vec beside = pieces == 1 ? from + Vec{0, -kAround / 2}
                                   : from + Vec{Rng().Range(-kAround, kAround), Rng().Range(-kAround, kAround)};
    const int part = flight.amount * (i + 1) / pieces - flight.amount * i / pieces;
    engine::InOrder({engine::Pause(i * kStep),
                     engine::Together({engine::MoveOnScreen(object, beside, .25), engine::Scale(object, 1, .2)}),
                     engine::MoveOnScreen(object, goal, .45).Eased(engine::Ease::In)})
        .Then([self = Ref(*this), landed = Ref<Object>(object), part, rest] {
          if (landed) landed->Destroy();  // its screen may have closed before
          if (!self) return;
          if (self->flight.to) Nod(*self->flight.to, rest);
          self->Land(part);
        });
  }
  return done.Get();
}
void FlyingReward::Land(int part) {
  inAir -= part;
  const Ref<FlyingReward> self(*this);
  if (flight.landed) flight.landed(part);
  if (self && inAir <= 0) Owner().Destroy();
}
void FlyingReward::Destroyed() {
  if (const int rest = std::exchange(inAir, 0); rest > 0 && flight.landed) flight.landed(rest);
  done.Set();
}

engine::Task<> FlyReward(RewardFlight flight) { return engine::Open<FlyingReward>().Fly(std::move(flight)); }
}
