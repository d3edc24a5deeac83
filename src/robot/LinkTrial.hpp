#pragma once
#include <filesystem>
#include <functional>

#include "backend/AuthorizationManager.hpp"
#include "services/backend/backend.hpp"

namespace cribbage {
// A guest with an account of his own logs in as a test user, again and again, each time with other trouble at another
// request. He must always get to the better of the two accounts, and neither may hold anything of the other.
class LinkTrial {
 public:
  using Faults = std::vector<services::FaultyCall>;
  using Hear = std::function<void(const std::string& problem)>;
  LinkTrial(std::string user, EnumAuthorizationType network) : user(std::move(user)), network(network) {}
  struct Outcome {
    std::string kept, calls;  // which account stays without trouble, and what it took
    int tried = 0, wrong = 0;
  };
  Outcome Run(const Hear& hear, size_t part = 0, size_t parts = 1);  // of the troubles

  // One life of a device. `act` may start what it likes; returned is where the device has come to.
  static std::string Visit(const std::filesystem::path& device, const std::filesystem::path& backend,
                           const Faults& faults, const std::function<void()>& act);
  static void RunUntil(const std::function<bool()>& condition, double seconds = 90);  // throws when it never holds
  std::string Link() const;                                                           // how it ended

 private:
  void Prepare(const std::filesystem::path& folder) const;
  std::string Try(const std::filesystem::path& prepared, const services::FaultyCall& trouble) const;
  const std::string user;
  const EnumAuthorizationType network;
  std::string better;  // the account that must stay
};
}
