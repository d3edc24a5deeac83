#include "engine/tween.hpp"

#include "base/log.hpp"
#include "engine/world.hpp"

namespace engine {
struct Tween::State {
  Ref<Living> owner;
  bool owned = false;
  double delay = 0, seconds = 0, time = 0;
  engine::Ease ease = Ease::Out;
  int repeat = 1;
  bool andBack = false, realTime = false, begun = false, captured = false, over = false;
  bool inner = false, again = false;  // part of another tween; of one that repeats
  std::function<void(float)> set;
  std::function<void()> begin;
  std::vector<std::function<void()>> then;
  std::vector<std::shared_ptr<State>> parts;
  bool inOrder = false;
  size_t part = 0;
  WaitList waiters;

  bool Gone() const { return owned && !owner; }
  template <class F>
  bool Any(F has) const {
    return has(*this) || std::any_of(parts.begin(), parts.end(), [&](auto& p) { return p->Any(has); });
  }
  bool Orphaned() const {  // its parts had objects, and all of them are gone
    return Any([](auto& s) { return s.owned; }) && !Any([](auto& s) { return bool(s.owner); });
  }
  double Advance(double dt);  // returns the time that was left over, or -1 while it runs
  double AdvanceParts(double dt);
  void Show(double at);
  void End(bool completed);
  void Finish();
  void Begin();
  void Rewind();
};

static std::vector<std::shared_ptr<Tween::State>>& Live() {
  static std::vector<std::shared_ptr<Tween::State>> live;
  return live;
}
static void StepTweens() {
  auto& live = Live();
  const size_t count = live.size();  // one that starts meanwhile moves from the next frame on
  for (size_t i = 0; i < count; ++i) {
    const auto tween = live[i];
    if (!tween->over && !tween->inner) tween->Advance(tween->realTime ? TheClock().RealDelta() : TheClock().Delta());
  }
  std::erase_if(live, [](auto& tween) { return tween->over || tween->inner; });
}

void Tween::State::End(bool completed) {
  if (std::exchange(over, true)) return;
  for (auto& p : parts) p->End(false);
  // Out of the field first: a handler may start or stop this very tween's owner.
  for (auto& run : again ? then : std::exchange(then, {}))
    if (completed) Guarded("tween end", run);
  if (!again) set = {}, begin = {};
  TheScheduler().Raise(waiters);
}

void Tween::State::Begin() {
  if (std::exchange(begun, true)) return;
  if (!std::exchange(captured, true) && begin) Guarded("tween", begin);
}
void Tween::State::Rewind() {
  time = 0, part = 0;
  begun = over = false;
  for (auto& p : parts) p->Rewind();
}

void Tween::State::Show(double at) {
  const double phase = seconds > 0 ? at / seconds : 1;
  const double turn = std::min(std::floor(phase), repeat > 0 ? repeat - 1. : 1e18);
  float t = float(std::min(1., phase - turn));
  if (andBack && std::fmod(turn, 2) == 1) t = 1 - t;
  if (set) Guarded("tween", [&] { set(engine::Eased(ease, t)); });
}

double Tween::State::AdvanceParts(double dt) {
  if (inOrder) {
    while (part < parts.size()) {
      const auto now = parts[part];
      dt = now->over ? dt : now->Advance(dt);
      if (over) return 0;
      if (dt < 0) return -1;
      ++part;
    }
    return dt;
  }
  double least = dt;
  bool running = false;
  for (size_t i = 0; i < parts.size() && !over; ++i) {
    if (parts[i]->over) continue;
    const double rest = parts[i]->Advance(dt);
    running |= rest < 0;
    least = std::min(least, rest);
  }
  return running ? -1 : least;
}

double Tween::State::Advance(double dt) {
  if (Gone()) return End(false), dt;
  time += dt;
  if (time < delay) return -1;
  if (!begun) dt = time - delay;
  Begin();
  double rest = 0;
  if (!parts.empty()) {
    rest = AdvanceParts(dt);
    if (rest < 0 || over) return rest;
    if (repeat != 1) {
      if (Orphaned()) return End(false), rest;
      if (repeat > 1) --repeat;
      delay = 0;
      Rewind();
      return rest < dt ? Advance(rest) : -1;  // parts without length would go round for ever
    }
  } else {
    const double at = time - delay, all = repeat > 0 ? seconds * repeat : 1e18;
    Show(std::min(at, all));
    if (at < all) return -1;
    rest = at - all;
  }
  if (!over) End(true);
  return rest;
}

void Tween::State::Finish() {
  if (over) return;
  if (Gone()) return End(false);
  Begin();
  for (size_t i = 0; i < parts.size(); ++i) parts[i]->Finish();
  if (over) return;
  if (parts.empty()) Show(seconds * std::max(1, repeat));
  End(true);
}

static Tween Started(std::shared_ptr<Tween::State> state) {
  static const auto stepping = TheWorld().animate.Subscribe(StepTweens);
  Live().push_back(state);
  return Tween(std::move(state));
}

Tween& Tween::After(double seconds) { return state->delay = seconds, *this; }
Tween& Tween::Eased(engine::Ease ease) { return state->ease = ease, *this; }
Tween& Tween::Then(std::function<void()> run) { return state->then.push_back(std::move(run)), *this; }
Tween& Tween::Repeat(int times, bool andBack) {
  state->repeat = times, state->andBack = andBack;
  const auto keep = [](auto& self, State& s) -> void {
    for (auto& part : s.parts) part->again = true, self(self, *part);
  };
  keep(keep, *state);
  return *this;
}
Tween& Tween::RealTime() { return state->realTime = true, *this; }
bool Tween::Running() const { return state && !state->over; }
void Tween::Stop() const {
  if (state) std::shared_ptr(state)->End(false);
}
void Tween::Complete() const {
  if (state) std::shared_ptr(state)->Finish();
}

Tween::Awaiter::Awaiter(std::shared_ptr<State> state)
    : Wait("a tween", std::source_location::current()), state(std::move(state)) {}
bool Tween::Awaiter::await_ready() const noexcept { return !state || state->over; }
WaitList& Tween::Awaiter::Waiters() const { return state->waiters; }
Tween::Awaiter Tween::operator co_await() const { return {state}; }

Tween Animate(const Living& owner, double seconds, std::function<void(float)> set, std::function<void()> begin) {
  auto state = std::make_shared<Tween::State>();
  state->owner = const_cast<Living*>(&owner);
  state->owned = true;
  state->seconds = seconds;
  state->set = std::move(set);
  state->begin = std::move(begin);
  return Started(std::move(state));
}
Tween Pause(double seconds) {
  auto state = std::make_shared<Tween::State>();
  state->seconds = seconds;
  return Started(std::move(state));
}
Tween Gathered(std::vector<Tween> parts, bool inOrder) {
  auto state = std::make_shared<Tween::State>();
  state->inOrder = inOrder;
  for (auto& part : parts)
    if (part.state) part.state->inner = true, state->parts.push_back(part.state);
  return Started(std::move(state));
}
Tween InOrder(std::vector<Tween> parts) { return Gathered(std::move(parts), true); }
Tween Together(std::vector<Tween> parts) { return Gathered(std::move(parts), false); }

bool StopTweens(const Living& owner) {
  const Ref<Living> wanted(const_cast<Living*>(&owner));
  bool ran = false;
  const auto stop = [&](auto& self, const std::vector<std::shared_ptr<Tween::State>>& tweens) -> void {
    for (auto& tween : std::vector(tweens)) {
      self(self, tween->parts);
      if (!tween->owned || tween->owner != wanted) continue;
      ran |= !tween->over;
      tween->End(false);
    }
  };
  stop(stop, Live());
  return ran;
}

// A change of one part of an object, from what it is when the tween begins.
template <class T>
static Tween Towards(Object& o, T Object::*part, T to, double seconds) {
  return Change(o, o.*part, to, seconds);
}
Tween Move(Object& o, Vec pos, double seconds) { return Change(o, o.place.pos, pos, seconds); }
Tween MoveX(Object& o, float x, double seconds) { return Change(o, o.place.pos.x, x, seconds); }
Tween MoveY(Object& o, float y, double seconds) { return Change(o, o.place.pos.y, y, seconds); }
Tween Resize(Object& o, Vec size, double seconds) { return Change(o, o.place.size, size, seconds); }
Tween Turn(Object& o, float degrees, double seconds) { return Towards(o, &Object::turn, degrees, seconds); }
Tween Yaw(Object& o, float degrees, double seconds) { return Towards(o, &Object::yaw, degrees, seconds); }
Tween Scale(Object& o, float scale, double seconds) { return Towards(o, &Object::scale, scale, seconds); }
Tween Fade(Object& o, float alpha, double seconds) { return Towards(o, &Object::alpha, alpha, seconds); }

Tween MoveOnScreen(Object& o, Vec position, double seconds) {
  auto from = std::make_shared<Vec>();
  return Animate(
      o, seconds, [&o, from, position](float t) { o.SetPosition(*from + (position - *from) * t); },
      [&o, from] { *from = o.Position(); });
}
Tween Jump(Object& o, Vec pos, float height, double seconds) {
  auto from = std::make_shared<Vec>();
  return Animate(
             o, seconds,
             [&o, from, pos, height](float t) {
               o.place.pos = *from + (pos - *from) * t;
               o.place.pos.y -= 4 * height * t * (1 - t);
             },
             [&o, from] { *from = o.place.pos; })
      .Eased(Ease::Linear);
}

static Vec OnCurve(const std::vector<Vec>& p, float t) {  // through all points, rounding the corners
  const float at = t * float(p.size() - 1);
  const size_t i = std::min(size_t(at), p.size() - 2);
  const float u = at - float(i);
  const Vec a = p[i > 0 ? i - 1 : 0], b = p[i], c = p[i + 1], d = p[std::min(i + 2, p.size() - 1)];
  return (b * 2 + (c - a) * u + (a * 2 - b * 5 + c * 4 - d) * (u * u) + (b * 3 - a - c * 3 + d) * (u * u * u)) * .5f;
}
Tween Along(Object& o, std::vector<Vec> points, double seconds) {
  auto path = std::make_shared<std::vector<Vec>>(std::move(points));
  path->insert(path->begin(), o.place.pos);
  return Animate(
      o, seconds, [&o, path](float t) { o.place.pos = path->size() > 1 ? OnCurve(*path, t) : path->front(); },
      [&o, path] { path->front() = o.place.pos; });
}

Tween Anchor(Object& o, Place place, double seconds) {
  auto from = std::make_shared<Place>();
  return Animate(
      o, seconds,
      [&o, from, place](float t) {
        const auto mix = [t](Vec a, Vec b) { return a + (b - a) * t; };
        Place& now = o.place;
        now.low = mix(from->low, place.low), now.high = mix(from->high, place.high);
        now.pivot = mix(from->pivot, place.pivot), now.pos = mix(from->pos, place.pos);
        now.size = mix(from->size, place.size);
        for (size_t i = 0; i < 4; ++i) now.inset[i] = from->inset[i] + (place.inset[i] - from->inset[i]) * t;
        if (t == 1) now = place;
      },
      [&o, from] { *from = o.place; });
}
}
