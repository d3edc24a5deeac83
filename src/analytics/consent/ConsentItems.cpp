#include "analytics/consent/ConsentDialogs.hpp"
#include "analytics/consent/ConsentServiceFlow.hpp"
#include "analytics/consent/ConsentServiceManager.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "app/notifications/LocalNotificationManager.hpp"
#include "services/ads/ad_network.hpp"

namespace cribbage {
namespace {
using services::ConsentDialogState;
void NoteConsent(const std::string& text) { ServiceLogCommand::Instance().AddLog(text); }

struct IOSPushPromptConsentProvider : IConsentServiceItem {
  const char* Name() const override { return "IOSPushPromptConsentProvider"; }
  void ShowConsentPrompt(std::function<void()> callback) override {
    NoteConsent("Show Push Prompt");
    if (!SystemInfoManager::IsBuildIOS()) return callback();
    LocalNotificationManager::Register([callback](bool) { callback(); });
  }
};

struct IDFAPromptProvider : IConsentServiceItem {
  explicit IDFAPromptProvider(std::string dialog) : _preAttDialogID(std::move(dialog)) {}
  const char* Name() const override { return "IDFAPromptProvider"; }
  void ShowConsentPrompt(std::function<void()> callback) override {
    if (!SystemInfoManager::IsBuildIOS() || _preAttDialogID.empty()) return callback();
    NoteConsent("PreATT_IDFA Show");
    IDFAPreAttDialogControler::ShowPopup(_preAttDialogID, std::move(callback), false);
  }
  const std::string _preAttDialogID;
};

// The network knows whether the law of the player's country wants the question, and may say so late.
class GDPRPromptProvider : public IConsentServiceItem {
 public:
  GDPRPromptProvider() {
    NoteConsent("GDPR Register Event");
    initialized = services::TheAdNetwork().initialized.Subscribe([this](ConsentDialogState state) {
      NoteConsent(fmt::format("GDPR CanShowGDPRPrompt {}", base::Name(state)));
      _canShowGDPRPrompt = state == ConsentDialogState::Applies;
      if (isWaiting) Ask();
    });
  }
  const char* Name() const override { return "GDPRPromptProvider"; }
  void ShowConsentPrompt(std::function<void()> callback) override {
    isWaiting = true;
    Ask();
    callback();
  }

 private:
  void Ask() const {
    if (!_canShowGDPRPrompt || ConsentServiceManager::HasGdprConsent()) return;
    NoteConsent("GDPR ShowDialog");
    ApplovinGDPRDialog::ShowDialog([] {
      ConsentServiceManager::SetHasGdprConsent(true);
      ConsentServiceManager::GdprConsentGiven.Raise();
    });
  }
  bool _canShowGDPRPrompt = false, isWaiting = false;
  Subscription initialized;
};
}
std::unique_ptr<IConsentServiceItem> PushPrompt() { return std::make_unique<IOSPushPromptConsentProvider>(); }
std::unique_ptr<IConsentServiceItem> IdfaPrompt(std::string preAttDialog) {
  return std::make_unique<IDFAPromptProvider>(std::move(preAttDialog));
}
std::unique_ptr<IConsentServiceItem> GdprPrompt() { return std::make_unique<GDPRPromptProvider>(); }
}
