#pragma once
#include <functional>
#include <map>
#include <string>

#include "base/archive.hpp"

namespace services {
// Stands in for the push-notification service: keeps what it was told, and delivers to this device alone.
class PushService {
 public:
  using Tags = std::map<std::string, std::string>;
  void Start(std::string applicationId, std::function<void(const std::string&)> opened);
  const std::string& Application() const { return application; }
  void SendTags(const Tags& changed) {
    for (auto& [name, value] : changed) tags[name] = value;
  }
  const Tags& SentTags() const { return tags; }
  void Open(const std::string& notification) {
    if (handler) handler(notification);
  }

  bool isVerbose = false;
  const std::string& UserId() const { return userId; }  // this device; empty while it gets no messages
  // {"contents": {"en": text}, "include_player_ids": [user], "send_after": time, as SendTime writes it}
  void PostNotification(const base::Json& request);
  static std::string SendTime(base::Utc time);  // "Thursday, 24 December 2026 02:05:00"

 private:
  std::function<void(const std::string&)> handler;
  std::string application, userId;
  Tags tags;
};
inline PushService& ThePushService() {
  static PushService service;
  return service;
}
}
