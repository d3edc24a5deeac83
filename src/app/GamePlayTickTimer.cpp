#include "app/GamePlayTickTimer.hpp"

#include "base/log.hpp"

namespace cribbage {
bool TimeTickControllData::CheckOnPassedDiapazon() {
  if (++_passed < _diapazon) return false;
  _passed = 0;
  Guarded("tick", std::function(_callBack));
  return true;
}

void GamePlayTickTimer::AddTickListener(engine::Living& target, std::function<void()> callback, int diapozone,
                                        bool repeat) {
  _tickListeners.push_back(
      std::make_shared<TimeTickControllData>(TimeTickControllData{target, diapozone, std::move(callback), repeat}));
}
void GamePlayTickTimer::RemoveTcikListener(const engine::Living& target) {
  const auto found = std::find_if(_tickListeners.begin(), _tickListeners.end(),
                                  [&](auto& listener) { return listener->targetClass.Get() == &target; });
  if (found != _tickListeners.end()) _tickListeners.erase(found);
}

void GamePlayTickTimer::Frame() {
  _passedMiliseconds += float(engine::TheClock().Delta());
  if (_passedMiliseconds <= 1) return;
  Tick();
  _passedMiliseconds = 0;
}

void GamePlayTickTimer::Tick() {
  const auto listeners = _tickListeners;  // callbacks may add and remove some
  for (size_t i = listeners.size(); i-- > 0;) {
    auto& listener = listeners[i];
    if (std::find(_tickListeners.begin(), _tickListeners.end(), listener) == _tickListeners.end()) continue;
    if (!listener->targetClass || (listener->CheckOnPassedDiapazon() && !listener->repeat))
      std::erase(_tickListeners, listener);
  }
}
}
