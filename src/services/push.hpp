#pragma once
#include <functional>
#include <map>
#include <string>

namespace services {
// Stands in for the push-notification service: keeps what it was told.
class PushService {
 public:
  using Tags = std::map<std::string, std::string>;
  void Start(std::string applicationId, std::function<void(const std::string&)> opened) {
    application = std::move(applicationId);
    handler = std::move(opened);
  }
  const std::string& Application() const { return application; }
  void SendTags(const Tags& changed) {
    for (auto& [name, value] : changed) tags[name] = value;
  }
  const Tags& SentTags() const { return tags; }
  void Open(const std::string& notification) {
    if (handler) handler(notification);
  }

 private:
  std::function<void(const std::string&)> handler;
  std::string application;
  Tags tags;
};
inline PushService& ThePushService() {
  static PushService service;
  return service;
}
}
