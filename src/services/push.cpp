#include "services/push.hpp"

#include <fmt/chrono.h>

#include "base/guid.hpp"
#include "services/notification_scheduler.hpp"

namespace services {
void PushService::Start(std::string applicationId, std::function<void(const std::string&)> opened) {
  application = std::move(applicationId);
  handler = std::move(opened);
  userId = base::NewGuid();
}

static constexpr auto kSendTime = "%A, %d %B %Y %H:%M:%S";
std::string PushService::SendTime(base::Utc time) {
  return fmt::format(fmt::runtime(fmt::format("{{:{}}}", kSendTime)),
                     fmt::gmtime(std::chrono::floor<std::chrono::seconds>(time)));
}
static engine::Local DueAt(const std::string& sendAfter) {
  std::tm parts{};
  std::istringstream text(sendAfter);
  text >> std::get_time(&parts, kSendTime);
  if (text.fail()) throw std::invalid_argument(fmt::format("'{}' is no time to send at", sendAfter));
  return engine::TheClock().ToLocal(base::Utc(std::chrono::seconds(timegm(&parts))));
}

void PushService::PostNotification(const base::Json& request) {
  if (isVerbose) base::LogInfo("push service: {}", request.dump());
  const auto text = request.at("contents").at("en").get<std::string>();
  const auto at = request.contains("send_after") ? DueAt(request["send_after"]) : engine::TheClock().LocalNow();
  for (auto& user : request.at("include_player_ids"))
    if (!userId.empty() && user == userId)
      TheNotificationScheduler().Send({.title = "Cribbage", .text = text, .fireTime = at}, {});
}
}
