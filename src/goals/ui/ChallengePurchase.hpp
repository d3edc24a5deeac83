#pragma once
#include "goals/ActiveChallenge.hpp"

namespace cribbage {
// An item that does its work on the running challenge as soon as it is bought. It belongs to that challenge, whatever
// becomes of the card; one that came too late pays for the next.
struct ChallengePurchase {
  std::string itemId, trigger;
  std::string storeId;                                    // where it costs less than in the catalogue
  std::function<bool(ActiveChallenge&)> work;             // false: it can't any more
  std::function<void(const std::string& error)> handler;  // heard however it ends; empty: nothing went wrong

  void Start(const Ptr<ActiveChallenge>& challenge) const;  // over at once while another one is under way
};
}
