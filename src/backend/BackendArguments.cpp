#include <charconv>

#include "app/StartArguments.hpp"
#include "services/backend/backend.hpp"

namespace cribbage {
START_ARGUMENT(backend, "--backend FOLDER", "where the back end keeps its accounts; others may use it, too") {
  services::Backend::atStart.folder = value;
}
START_ARGUMENT(fault, "--fault [CALL:]FAULT", "lets calls of the back end fail, such as onSyncClient:silent") {
  services::Backend::atStart.faults.push_back(services::FaultyCall::Parse(value));
}
START_ARGUMENT(ahead, "--ahead 31d", "moves the back end's clock forward for good, by days or hours") {
  int count = 0;
  const auto [rest, error] = std::from_chars(value.data(), value.data() + value.size(), count);
  const std::string unit(rest, value.data() + value.size());
  if (error != std::errc() || count < 0 || (unit != "d" && unit != "h"))
    throw std::invalid_argument("--ahead needs days or hours, such as 31d or 8h");
  services::Backend::atStart.ahead += std::chrono::hours(unit == "d" ? 24 * count : count);
}
}
