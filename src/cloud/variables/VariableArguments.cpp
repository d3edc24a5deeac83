#include "app/StartArguments.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
START_ARGUMENT(with, "--with VARIABLE=VALUE,..", "serves these variables, whatever the cloud says") {
  VariableManager::Serve(value);
}
}
