#include "app/utils/LocalTicks.hpp"

#include "engine/time.hpp"

namespace cribbage {
static int64_t TicksNow() {
  constexpr auto kYear1 = std::chrono::days(719162);
  return std::chrono::duration_cast<std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>>(
             engine::TheClock().LocalNow().time_since_epoch() + kYear1)
      .count();
}
std::string LocalTicks::Now() { return std::to_string(TicksNow()); }
bool LocalTicks::AreOfToday(const std::string& stored) {
  constexpr int64_t kTicksADay = 864'000'000'000;
  return std::strtoll(stored.c_str(), nullptr, 10) / kTicksADay == TicksNow() / kTicksADay;
}
}
