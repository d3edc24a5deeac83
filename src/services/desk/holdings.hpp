#pragma once
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/namespace.hpp"

namespace services {
struct BackendRequest;
struct Ledger;

// What an account holds, as it is read and written within one transaction.
struct Holdings {
  struct Value {
    std::string text, updated;
    int64_t writer = 0;
  };
  struct Item {
    std::string id, item, catalog, since, currency, custom, ends;
    int64_t uses = 0, price = 0, number = 0;
    bool HasEnded(const std::string& now) const { return !ends.empty() && ends <= now; }
  };
  std::string created, name;
  std::map<std::string, Value> values;
  std::map<std::string, int64_t> statistics, currencies;
  std::set<std::string> tags;
  std::optional<std::vector<Item>> items;  // few requests ask for them
};

// What is known of a request before it is done.
struct Arrival {
  std::string player{};                 // whose ticket it brings; empty: nobody's
  std::optional<std::string> answer{};  // what its number was answered before
  int64_t ahead = 0;                    // how far the clock was moved
};
// `sender` is who logs in, while there is no ticket. What most requests ask of their player comes with it.
Arrival Receive(Ledger& ledger, const BackendRequest& request, const std::string& sender);
}
