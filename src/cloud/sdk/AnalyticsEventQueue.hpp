#pragma once
#include <deque>

#include "app/Singletons.hpp"
#include "base/archive.hpp"

namespace cribbage {
struct AnalyticsEvent {
  std::string eventId, eventName, eventDate;
  Json eventData;
  void Fields(Archive& a) {
    a("eventId", eventId), a("eventName", eventName), a("eventDate", eventDate), a("eventData", eventData);
  }
};

// Events on their way to the cloud service: first here, every 20 seconds in a file, and gone when they are accepted.
class AnalyticsEventQueue : public SingletonComponent<AnalyticsEventQueue> {
 public:
  static constexpr auto QueueStoragePath = "Analytics/Queue";
  static constexpr size_t MaxQueueSize = 100, QueueSize = 40, MaxFiles = 1000;
  static constexpr double FlushDelay = 20;
  static inline Event<int> OnQueueFlushed;

  static void Add(const AnalyticsEvent& event);
  static void FlushToDisk();
  static int Count();
  static std::vector<std::string> Remove(int count);  // the oldest
  // What no file could be written for.
  static std::vector<std::string> GetInMemoryQueue();
  static void ClearInMemoryQueue(int count);

 private:
  void FirstFrame() override { StartRoutine(FlushAgainAndAgain()); }
  void Paused(bool background) override;
  void Quitting() override;
  engine::Routine FlushAgainAndAgain();
  static void ForgetOldest();

  std::vector<std::string> queue;
  std::deque<std::string> inMemoryQueue;
};
}
