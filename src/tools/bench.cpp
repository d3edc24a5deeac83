#include "tools/bench.hpp"

#include "tools/command.hpp"

COMMAND(bench, "bench engine", "prints how long the engine's work takes, a figure a line") {
  if (arguments.Count() != 1 || arguments[0] != "engine") throw tools::UsageError("bench what?");
  tools::BenchEngine();
  return 0;
}
