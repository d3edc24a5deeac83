/*
 * Asks AppsFlyer for an invite link and passes the result to the caller's callbacks. One static
 * pair of callbacks serves all requests, so only the latest request is answered.
 */
#include "analytics/AppsFlyerUserInviteManager.hpp"

#include "services/analytics/apps_flyer.hpp"

namespace cribbage {
void AppsFlyerUserInviteManager::GenerateInviteLink(const std::string& linkID, const Json& parameters, Answer onSuccess,
                                                    Answer onError) {
  _onSuccessCallback = std::move(onSuccess);
  _onErrorCallback = std::move(onError);
  auto& service = services::TheAppsFlyer();
  service.SetInviteLinkTemplate(linkID);
  service.GenerateInviteLink(
      parameters,
      [](const std::string& link) {
        LogInfo("[AppsFlyerUserInviteManager] onInviteLinkGenerated: {}", link);
        Reply(_onSuccessCallback, link);
      },
      [](const std::string& error) {
        LogError("[AppsFlyerUserInviteManager] onInviteLinkGeneratedFailure: {}", error);
        Reply(_onErrorCallback, error);
      });
}
void AppsFlyerUserInviteManager::Reply(Answer& answer, const std::string& text) {
  const auto reply = std::exchange(answer, {});  // it may ask for the next link
  // Both are cleared before the reply is called; clearing them afterwards would wipe the callbacks
  // of a request made inside it.
  _onSuccessCallback = _onErrorCallback = {};
  if (reply) reply(text);
}
}
