#include "cloud/sdk/AnalyticsService.hpp"

#include "base/guid.hpp"
#include "cloud/sdk/AnalyticsEventQueue.hpp"
#include "cloud/sdk/StorageManager.hpp"
#include "cloud/sdk/UserProperties.hpp"
#include "cloud/sdk/ZentoCloudSDKManager.hpp"

namespace cribbage {
std::string AnalyticsUtilities::ToISO(engine::Utc time) {
  auto text = engine::ToIso(time);
  text.pop_back();
  return text + "+00:00";
}
std::string AnalyticsUtilities::ToISO(engine::Local time) {
  const auto offset = std::chrono::round<std::chrono::minutes>(time.time_since_epoch() -
                                                               engine::TheClock().ToUtc(time).time_since_epoch());
  auto text = engine::ToIso(engine::Utc(time.time_since_epoch()));
  text.pop_back();
  const auto minutes = std::abs(offset.count());
  return text + fmt::format("{}{:02}:{:02}", offset.count() < 0 ? '-' : '+', minutes / 60, minutes % 60);
}

static bool IsBlank(const Json& value) {
  if (!value.is_string()) return value.is_null();
  return value.get_ref<const std::string&>().find_first_not_of(" \t\r\n") == std::string::npos;
}
Json LogEventsRequest::GetUserProperties() {
  const auto& manager = *ZentoCloudSDKManager::SharedManager();
  Json properties = ToJson(manager.GetInstallationContext(), NamedForm);
  const Json attributes = properties.value("attributes", Json::object());
  properties.erase("attributes");
  properties.update(attributes);
  properties["applicationId"] = manager.ApplicationId();
  properties["installationId"] = UserProperties::InstallationId();
  properties["userId"] = UserProperties::UserId();
  properties["localTime"] = AnalyticsUtilities::ToISO(engine::TheClock().LocalNow());
  Json kept = Json::object();
  for (auto& [key, value] : properties.items())
    if (!IsBlank(value)) kept[key] = value;
  return kept;
}

LogEventsRequest DataLogger::CreateRequest(std::vector<std::string> events) {
  return {LogEventsRequest::GetUserProperties(), std::move(events)};
}
engine::Task<bool> DataLogger::LogRecords(LogEventsRequest request) {
  // The service knows the address with both slashes.
  const auto reply = co_await client.SendRequest<BasicSuccessResponse>("/v1/analytics/logEvents", request, true);
  const int status = reply.Error ? reply.Error->HttpStatus : 0;
  wasRefused = status >= 400 && status < 500 && status != 401;
  co_return !reply.Error;
}

static bool IsLoggedIn() {
  const auto* manager = ZentoCloudSDKManager::SharedManager();
  return manager && manager->IsLoggedIn();
}
engine::Routine DataLogger::Upload() {
  AnalyticsEventQueue::FlushToDisk();
  while (!IsLoggedIn()) co_await engine::RealSeconds(10);
  while (true) {
    auto files = ZentoCloudSDK::StorageManager::ListFiles(AnalyticsEventQueue::QueueStoragePath);
    std::erase_if(files, [this](auto& file) { return refused.contains(file); });
    auto inMemory = AnalyticsEventQueue::GetInMemoryQueue();
    bool accepted = true;
    if (!files.empty()) {
      LogInfo("Found files to upload");
      accepted = co_await UploadFiles(std::move(files));
    } else if (!inMemory.empty()) {
      LogInfo("Found in-memory records to upload");
      accepted = co_await UploadFromMemory(std::move(inMemory));
    } else {
      LogInfo("No records found. Waiting for queue flush");
      bool flushed = false;
      const auto flush = AnalyticsEventQueue::OnQueueFlushed.Subscribe([&flushed](int) { flushed = true; });
      co_await engine::Until([&flushed] { return flushed; });
    }
    if (!accepted) co_await engine::RealSeconds(30);
  }
}

engine::Task<bool> DataLogger::UploadFiles(std::vector<std::filesystem::path> files) {
  using Storage = ZentoCloudSDK::StorageManager;
  bool anySent = false;
  for (auto& file : files) {
    LogInfo("Found file to upload: {}", file.string());
    auto events = Storage::ReadJson<std::vector<std::string>>(AnalyticsEventQueue::QueueStoragePath, file);
    if (!events || events->empty())
      LogError("Unexpected empty file: {}", file.string());
    else if (co_await LogRecords(CreateRequest(std::move(*events))))
      anySent = true;
    else if (!wasRefused)
      co_return false;
    else {
      LogWarning("The next start tries again to upload {}", file.string());
      refused.insert(file);
      continue;
    }
    Storage::DeleteFile(AnalyticsEventQueue::QueueStoragePath, file);
    co_await engine::NextFrame();
  }
  co_return anySent;
}

engine::Task<bool> DataLogger::UploadFromMemory(std::vector<std::string> events) {
  for (size_t sent = 0; sent < events.size();) {
    const auto first = events.begin() + std::ptrdiff_t(sent);
    const size_t count = std::min<size_t>(100, events.size() - sent);
    const bool accepted = co_await LogRecords(CreateRequest({first, first + std::ptrdiff_t(count)}));
    if (!accepted) co_return false;
    AnalyticsEventQueue::ClearInMemoryQueue(int(count));
    sent += count;
  }
  co_return true;
}

void AnalyticsService::LogEvent(const std::string& eventName, const Json& parameters) {
  Guarded("analytics event", [&] {
    AnalyticsEventQueue::Add({NewGuid(), eventName, GetEventTimestamp(), parameters});
  });
}
void AnalyticsService::FlushQueue() { AnalyticsEventQueue::FlushToDisk(); }
std::string AnalyticsService::GetEventTimestamp() { return AnalyticsUtilities::ToISO(engine::TheClock().UtcNow()); }
}
