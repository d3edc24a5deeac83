#pragma once
#include <filesystem>
#include <string>

#include "services/backend/backend.hpp"
#include "services/http_server.hpp"

namespace tools {
// Two kinds of trouble on the way to the back end that may meet, each soon over; with all calls, or with one.
std::vector<services::FaultyCall> TwoTroubles(const std::string& call = {});

// What goes wrong at one start of the game, drawn from a seed.
class Disturbance {
 public:
  Disturbance(uint64_t seed, const std::filesystem::path& data);  // may damage a file in there
  void DisturbServices() const;
  const std::string& FailingStep() const { return step; }
  const std::string& Text() const { return text; }  // for whoever has to find out why it mattered

 private:
  struct Outage {
    std::string name;
    services::HttpServer::Faults faults;
  };
  static Outage Draw();
  Outage internet, cloud;
  std::vector<services::FaultyCall> backend;
  std::string step, analytics, text;
};
}
