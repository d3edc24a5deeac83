#pragma once
#include <set>

#include "cloud/sdk/IAPIClient.hpp"
#include "engine/time.hpp"

namespace cribbage {
struct AnalyticsUtilities {
  static std::string ToISO(engine::Utc time);
  static std::string ToISO(engine::Local time);
};

struct LogEventsRequest {
  Json userProperties;
  std::vector<std::string> events;  // JSON texts
  void Fields(Archive& a) { a("userProperties", userProperties), a("events", events); }
  static Json GetUserProperties();
};

// Sends the queue's files once the installation is logged in, each until it is accepted. One that the service refuses
// holds up no others.
class DataLogger : public engine::RoutineOwner {
 public:
  explicit DataLogger(IAPIClient& client) : client(client) { StartRoutine(Upload()); }
  static LogEventsRequest CreateRequest(std::vector<std::string> events);
  engine::Task<bool> LogRecords(LogEventsRequest request);

 private:
  engine::Routine Upload();
  engine::Task<bool> UploadFiles(std::vector<std::filesystem::path> files);
  engine::Task<bool> UploadFromMemory(std::vector<std::string> events);
  IAPIClient& client;
  std::set<std::filesystem::path> refused;
  bool wasRefused = false;  // the last request, as no later one will be accepted either
};

class AnalyticsService {
 public:
  explicit AnalyticsService(IAPIClient& client) : logger(client) {}
  static void LogEvent(const std::string& eventName, const Json& parameters = {});  // never fails
  static void FlushQueue();
  static std::string GetEventTimestamp();

 private:
  DataLogger logger;
};
}
