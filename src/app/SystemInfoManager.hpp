#pragma once
#include <initializer_list>
#include <optional>

#include "services/device.hpp"

namespace cribbage {
using services::Reachability;
using services::RuntimePlatform;

// Questions about the device, the installed build and the network as the system sees it.
class SystemInfoManager {
 public:
  using DeviceType = services::DeviceType;
  static Event<>& OnReachabilityChanged();
  static Event<std::string>& OnCopiedToClipboard();

  static const std::string& BundleVersion() { return Facts().bundleVersion; }
  static const std::string& BundleIdentifier() { return Facts().bundleIdentifier; }
  static const std::string& AdvertisingIdentifier() { return Facts().advertisingId; }
  static const std::string& Locale() { return Facts().locale; }
  static float ApiLevel() { return IsBuildAndroid() ? Facts().apiLevel : 0; }
  static bool IsAmazonStore() { return IsBuildAndroid() && Facts().store == services::InstallStore::Amazon; }
  static bool IsGooglePlay() { return IsBuildAndroid() && !IsAmazonStore(); }
  static std::string PlatformIdentifer();  // "goog", "amzn"
  static std::string Platform();           // "google", "amazon", "ios", "facebook", "editor"

  static bool IsRuntimePlatform(std::initializer_list<RuntimePlatform> any);
  static bool IsBuildAndroid() { return IsRuntimePlatform({RuntimePlatform::Android}); }
  static bool IsBuildIOS() { return IsRuntimePlatform({RuntimePlatform::IPhonePlayer}); }
  static bool IsBuildWebGL() { return IsRuntimePlatform({RuntimePlatform::WebGLPlayer}); }
  static bool IsRuntimeEditor() { return IsRuntimePlatform({RuntimePlatform::Editor}); }
  // The program runs where it was built for, so these are the same questions.
  static bool IsRuntimeAndroid() { return IsBuildAndroid(); }
  static bool IsRuntimeIOS() { return IsBuildIOS(); }
  static bool IsRuntimeWebGL() { return IsBuildWebGL(); }
  static bool IsFacebook() { return IsBuildWebGL(); }
  static bool IsRunTimeGooglePlay() { return IsGooglePlay(); }
  static bool IsRuntimeAmazon() { return IsAmazonStore(); }

  static DeviceType deviceType() { return Facts().type; }
  static bool IsTablet() { return deviceType() == DeviceType::Tablet; }
  static bool IsPhone() { return deviceType() == DeviceType::Phone; }
  static Reachability CurrentReachability() { return services::TheDevice().LastReport(); }
  static bool IsReachable();
  static bool CanOpenApp(std::string_view) { return false; }

  static std::string ClipboardContents();  // a phone does not let it be read
  static void SetClipboardContents(const std::string& text);

  // Without a minimum the first says no, the second yes.
  static bool CheckMinimumBundleVersion(const std::optional<std::string>& minimum);
  static bool CheckMinimumBundleVersiovnV2(const std::optional<std::string>& minimum);
  static std::string GetDiagnosticInfo();

 private:
  static const services::DeviceFacts& Facts() { return services::TheDevice().facts; }
};

// Over at the next change of the system's reachability; ask IsComplete each frame.
class WaitForReachabilityChange {
 public:
  WaitForReachabilityChange();
  WaitForReachabilityChange(const WaitForReachabilityChange&) = delete;
  bool IsComplete() const { return changed; }
  void Reset() { changed = false; }

 private:
  bool changed = false;
  Subscription subscription;
};
}
