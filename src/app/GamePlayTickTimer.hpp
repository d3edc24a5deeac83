#pragma once
#include "app/Singletons.hpp"

namespace cribbage {
// One registration; it belongs to the object whose callback it holds, and ends with it.
struct TimeTickControllData {
  engine::Ref<engine::Living> targetClass;
  int _diapazon = 1;
  std::function<void()> _callBack;
  bool repeat = false;
  int _passed = 0;
  bool CheckOnPassedDiapazon();  // counts one tick; true when it fired
};

// About one tick a second, for whoever wants to do something every few of them; the last to come is the first served.
class GamePlayTickTimer : public SingletonComponent<GamePlayTickTimer> {
 public:
  void AddTickListener(engine::Living& target, std::function<void()> callback, int diapozone, bool repeat);
  void RemoveTcikListener(const engine::Living& target);  // the first one of that object

 private:
  void Frame() override;
  void Tick();
  std::vector<std::shared_ptr<TimeTickControllData>> _tickListeners;
  float _passedMiliseconds = 0;  // in fact seconds
};
}
