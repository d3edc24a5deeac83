#pragma once
#include <functional>
#include <string>

namespace cribbage {
// An item that does its work as soon as it is bought. One that came too late, or whose answer was lost, pays for the
// next.
struct OneUsePurchase {
  std::string itemId, source, trigger;
  std::string storeId{};                                  // where it costs less than in the catalogue
  std::function<bool()> work;                             // false: it can't any more
  std::function<void(const std::string& error)> handler;  // heard however it ends; empty: nothing went wrong

  void Start() const;  // over at once while another one is under way
};
}
