#pragma once
#include "base/archive.hpp"

namespace cribbage {
// Who this installation is to the cloud service, and what the game adds about its player. All of it outlives the
// process.
struct UserProperties {
  static std::string InstallationId();  // made on the first call
  static std::string UserId();          // of the last login; empty before any
  static void SetUserId(const std::string& id);
  static std::string Platform();
  static std::string AdvertisingId();
  static std::string VendorId();

  static const Json& CustomProperties();
  static void SetCustomProperty(const std::string& name, const Json& value);  // null removes it
  static std::optional<Json> GetSavedAttributes();
  static void SaveAttributes(const Json& attributes);  // null deletes them
};

ENUMERATION(InstallationDeviceType, Unknown, Handheld, Console, Desktop)
struct InstallationContext {
  std::string BundleId;
  bool IsDebug = false;
  std::string BundleVersion, Device;
  InstallationDeviceType DeviceType = InstallationDeviceType::Unknown;
  std::string Platform, AdvertisingId, VendorId, Locale, LocalCurrency;
  int SystemMemory = 0, GraphicsMemory = 0;
  Json Attributes = Json::object();
  void Fields(Archive& a);
  static InstallationContext Current(bool isDebug);
};
}
