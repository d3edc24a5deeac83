#include "cloud/sdk/AnalyticsEventQueue.hpp"

#include "cloud/sdk/JsonExtensions.hpp"
#include "cloud/sdk/StorageManager.hpp"

namespace cribbage {
void AnalyticsEventQueue::Add(const AnalyticsEvent& event) {
  if (Instance().queue.size() > MaxQueueSize) {
    LogWarning("QueueCount exceeded, flushing to disk");
    FlushToDisk();
  }
  Instance().queue.push_back(JsonExtensions::ToJson(event));
}

void AnalyticsEventQueue::FlushToDisk() {
  auto& queue = Instance().queue;
  if (queue.empty()) return;
  if (!ZentoCloudSDK::StorageManager::WriteJsonToTimeStampFile(QueueStoragePath, queue)) {
    LogWarning("Could not write queue to disk. Storing in memory");
    auto& waiting = Instance().inMemoryQueue;
    waiting.insert(waiting.end(), queue.begin(), queue.end());
  }
  queue.clear();
  ForgetOldest();
  OnQueueFlushed.Raise(0);
}
// Years without a network must not fill the phone.
void AnalyticsEventQueue::ForgetOldest() {
  const auto files = ZentoCloudSDK::StorageManager::ListFiles(QueueStoragePath);
  for (size_t i = 0; i + MaxFiles < files.size(); ++i)
    ZentoCloudSDK::StorageManager::DeleteFile(QueueStoragePath, files[i]);
}

int AnalyticsEventQueue::Count() { return int(Instance().queue.size()); }
std::vector<std::string> AnalyticsEventQueue::Remove(int count) {
  auto& queue = Instance().queue;
  const auto end = queue.begin() + std::clamp(count, 0, int(queue.size()));
  std::vector<std::string> removed(queue.begin(), end);
  queue.erase(queue.begin(), end);
  return removed;
}
std::vector<std::string> AnalyticsEventQueue::GetInMemoryQueue() {
  const auto& waiting = Instance().inMemoryQueue;
  return {waiting.begin(), waiting.end()};
}
void AnalyticsEventQueue::ClearInMemoryQueue(int count) {
  auto& waiting = Instance().inMemoryQueue;
  waiting.erase(waiting.begin(), waiting.begin() + std::clamp(count, 0, int(waiting.size())));
}

engine::Routine AnalyticsEventQueue::FlushAgainAndAgain() {
  while (true) {
    FlushToDisk();
    const double latest = engine::TheClock().Real() + FlushDelay;
    co_await engine::Until([this, latest] { return queue.size() >= QueueSize || engine::TheClock().Real() >= latest; });
  }
}
void AnalyticsEventQueue::Paused(bool background) {
  if (background) FlushToDisk();
}
void AnalyticsEventQueue::Quitting() {
  FlushToDisk();
  StopAllRoutines();
}
}
