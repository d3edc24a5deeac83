#pragma once
#include "backend/AuthorizationManager.hpp"

namespace cribbage {
// Several people log in on each other's phones, with trouble at any request. None of them, and no phone, may ever come
// to a poorer account than before, and each account keeps what it holds.
class FamilyTrial {
 public:
  explicit FamilyTrial(EnumAuthorizationType network) : network(network) {}
  struct Outcome {
    int visits = 0, moves = 0;  // how often somebody came to another account
    std::string wrong;          // empty when all is well; the trial ends there
  };
  Outcome Run(int visits, uint64_t seed) const;

 private:
  const EnumAuthorizationType network;
};
}
