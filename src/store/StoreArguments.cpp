#include "app/StartArguments.hpp"
#include "services/store/local_store.hpp"

namespace cribbage {
START_ARGUMENT(pay, "--pay accept|cancel|pending|fail", "answers the store's question by itself") {
  services::LocalStore::Answer(value);
}
START_ARGUMENT(prices, "--prices TEXT", "how the phone's store writes dollars and cents: 'COP {}.900,{:02}'") {
  services::LocalStore::prices = value;
}
}
