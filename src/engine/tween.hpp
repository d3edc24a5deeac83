#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/ease.hpp"
#include "engine/object.hpp"

namespace engine {
// A running change of values over time. It starts from the values of the moment it begins (after its delay), ends
// on the exact goal, calls Then exactly once, also when it is completed early, and ends silently with its object.
//   Move(card, {100, 0}, .3).Eased(Ease::OutExpo).Then([this] { Landed(); });
//   co_await InOrder({Fade(veil, 1, .2), Pause(1), Fade(veil, 0, .2)});
class Tween {
 public:
  Tween& After(double seconds);
  Tween& Eased(Ease ease);  // Out unless told
  Tween& Then(std::function<void()> run);
  Tween& Repeat(int times, bool andBack = false);  // 0: for ever
  Tween& RealTime();                               // not slowed or hurried with the game

  bool Running() const;
  void Stop() const;      // where it is, without Then
  void Complete() const;  // at its goal, with Then

  struct Awaiter;
  Awaiter operator co_await() const;  // goes on when it has ended, however it ended

  struct State;
  explicit Tween(std::shared_ptr<State> state) : state(std::move(state)) {}
  Tween() = default;

 private:
  friend Tween Gathered(std::vector<Tween> parts, bool inOrder);
  std::shared_ptr<State> state;
};
struct Tween::Awaiter : Wait {
  std::shared_ptr<State> state;
  Awaiter(std::shared_ptr<State> state);
  bool await_ready() const noexcept;
  template <class P>
  void await_suspend(std::coroutine_handle<P> self) {
    Suspend(self, Waiters());
  }
  void await_resume() const {}
  WaitList& Waiters() const;
};

Tween Move(Object& object, Vec pos, double seconds);  // its `pos`, from its anchors
Tween MoveX(Object& object, float x, double seconds);
Tween MoveY(Object& object, float y, double seconds);
Tween MoveOnScreen(Object& object, Vec position, double seconds);      // its pivot, wherever it hangs
Tween Along(Object& object, std::vector<Vec> points, double seconds);  // a smooth path of `pos`
Tween Jump(Object& object, Vec pos, float height, double seconds);
Tween Turn(Object& object, float degrees, double seconds);
Tween Yaw(Object& object, float degrees, double seconds);
Tween Scale(Object& object, float scale, double seconds);
Tween Resize(Object& object, Vec size, double seconds);
Tween Anchor(Object& object, Place place, double seconds);  // anchors, pivot, pos, size and insets together
Tween Fade(Object& object, float alpha, double seconds);

// Any value of a component, which it ends with: Change(slider, slider.value, 1.f, .3).
template <class T>
Tween Change(const Living& owner, T& value, T to, double seconds);
// `set` gets 0 to 1, eased. Everything above is made of it; `begin` runs once, when the delay is over.
Tween Animate(const Living& owner, double seconds, std::function<void(float)> set, std::function<void()> begin = {});
Tween Pause(double seconds);

Tween InOrder(std::vector<Tween> parts);
Tween Together(std::vector<Tween> parts);
bool StopTweens(const Living& owner);  // all of one object or component; false: none was running

template <class T>
Tween Change(const Living& owner, T& value, T to, double seconds) {
  auto from = std::make_shared<T>(value);
  return Animate(
      owner, seconds, [&value, from, to](float t) { value = t == 1 ? to : T(*from + (to - *from) * t); },
      [&value, from] { *from = value; });
}
}
