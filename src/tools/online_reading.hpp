#pragma once
#include "tools/online_weather.hpp"

namespace cribbage {
// What stands on a player's screen must be so, and nothing may hide from him how his game ended.
class OnlineReading {
 public:
  OnlineReading(const OnlineWeather& weather, const OnlineSeat& reader) : weather(weather), reader(reader) {}
  std::string Look(double now);  // what is wrong for longer than a screen needs

 private:
  std::string Mistake() const;
  const OnlineWeather& weather;
  const OnlineSeat& reader;
  std::string mistake;
  double since = 0;
};
}
