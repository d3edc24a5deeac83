#include "app/StartArguments.hpp"
#include "services/store/local_store.hpp"

namespace cribbage {
START_ARGUMENT(pay, "--pay accept|cancel|pending|fail", "answers the store's question by itself") {
  services::LocalStore::Answer(value);
}
}
