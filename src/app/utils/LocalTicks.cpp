#include "app/utils/LocalTicks.hpp"

namespace cribbage {
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
static constexpr auto kYear1 = std::chrono::days(719162);

int64_t LocalTicks::Of(engine::Local time) {
  return std::chrono::duration_cast<Ticks>(time.time_since_epoch() + kYear1).count();
}
engine::Local LocalTicks::TimeOf(int64_t ticks) {
  return engine::Local(std::chrono::floor<std::chrono::milliseconds>(Ticks(ticks) - kYear1));
}
}
