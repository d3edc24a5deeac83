#pragma once
#include <functional>

#include "base/archive.hpp"
#include "base/event.hpp"

namespace services {
// Tells which campaign brought an installation, and makes and opens invitation links. Parameters are texts by
// name, null for none.
class AppsFlyer {
 public:
  using Answer = std::function<void(const std::string&)>;
  virtual ~AppsFlyer() = default;
  virtual std::string GetIdentifier() = 0;  // of this installation, also before the start
  virtual void Initialize(const std::string& developerKey, const std::string& applicationId) = 0;
  virtual void SetCustomerUserId(const std::string& id) = 0;
  virtual void SetIsDebug(bool debug) = 0;
  virtual void Start() = 0;
  virtual void RequestConversionData() = 0;
  virtual void SendEvent(const std::string& name, const Json& parameters) = 0;

  virtual void SetInviteLinkTemplate(const std::string& id) = 0;
  virtual void GenerateInviteLink(const Json& parameters, Answer generated, Answer failed) = 0;
  virtual const Json& DeepLinkParameters() = 0;  // of the link that opened the game, until they are cleared
  virtual void ClearDeepLinkParameters() = 0;

  Event<const Json&> conversionDataReceived, deepLinkReceived;
};
AppsFlyer& TheAppsFlyer();
}
