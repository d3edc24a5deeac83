/*
 * Keeps the identity of the installation and the player's custom attributes in the preferences,
 * and gathers them with the facts of the device into the context sent to the service. Ids are read
 * from the preferences at each call, while the attributes have a copy in memory that is loaded
 * once and saved after each change.
 */
#include "cloud/sdk/UserProperties.hpp"

#include "app/SystemInfoManager.hpp"
#include "base/guid.hpp"
#include "base/unicode.hpp"
#include "cloud/sdk/JsonExtensions.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
// Existing installations have their values under these keys. Under a changed key nothing would be
// found, and InstallationId would make up a new identity.
static constexpr auto InstallationIdKey = "Corvane.AnalyticsService.storedUid";
static constexpr auto UserIdKey = "Corvane.ZentoCloudSDK.storedUserId";
static constexpr auto SavedAttributesKey = "Corvane.ZentoCloudSDK.analytics.savedAttributes";
using engine::Preferences;

std::string UserProperties::InstallationId() {
  // An empty text counts as missing too, so callers get a filled id. Later calls find the stored
  // one.
  if (Preferences::Text(InstallationIdKey).empty()) Preferences::Set(InstallationIdKey, NewGuid());
  return Preferences::Text(InstallationIdKey);
}
std::string UserProperties::UserId() { return Preferences::Text(UserIdKey); }
void UserProperties::SetUserId(const std::string& id) { Preferences::Set(UserIdKey, id); }

std::string UserProperties::Platform() {
  switch (services::TheDevice().facts.platform) {
    case RuntimePlatform::IPhonePlayer: return "iOS";
    case RuntimePlatform::Android: return "Android";
    case RuntimePlatform::Editor: return "Editor";
    // Shares the ending below with values that have no case of their own.
    case RuntimePlatform::WebGLPlayer: break;
  }
  return "Unknown";
}
std::string UserProperties::AdvertisingId() {
  return SystemInfoManager::IsBuildAndroid() ? SystemInfoManager::AdvertisingIdentifier() : std::string();
}
std::string UserProperties::VendorId() { return services::TheDevice().facts.uniqueId; }

std::optional<Json> UserProperties::GetSavedAttributes() {
  // Having saved nothing is normal and isn't logged, unlike text that doesn't parse or isn't an
  // object. Callers get nothing in both cases.
  if (!Preferences::Has(SavedAttributesKey)) return {};
  auto saved = ParseJson(Preferences::Text(SavedAttributesKey));
  if (saved && saved->is_object()) return saved;
  LogError("The saved user attributes can't be read");
  return {};
}
// Writes the preferences only. The copy behind CustomProperties doesn't notice, so single changes
// belong in SetCustomProperty.
void UserProperties::SaveAttributes(const Json& attributes) {
  if (attributes.is_null())
    Preferences::Delete(SavedAttributesKey);
  else
    Preferences::Set(SavedAttributesKey, JsonExtensions::ToJson(attributes));
}

static Json& KeptProperties() {
  // Loaded on the first call, starting from an empty object if nothing usable was saved. It is
  // deliberately not deleted, so references to it stay valid while the process shuts down.
  static Json& properties = *new Json(UserProperties::GetSavedAttributes().value_or(Json::object()));
  return properties;
}
// A reference to the live copy: later calls of SetCustomProperty show through it.
const Json& UserProperties::CustomProperties() { return KeptProperties(); }
void UserProperties::SetCustomProperty(const std::string& name, const Json& value) {
  auto& properties = KeptProperties();
  // A value is stored and saved even if it equals the old one. Null erases the name, and if there
  // was no such name nothing is written.
  if (!value.is_null())
    properties[name] = value;
  else if (properties.erase(name) == 0)
    return;
  SaveAttributes(properties);
}

void InstallationContext::Fields(Archive& a) {
  a("bundleId", BundleId), a("isDebug", IsDebug), a("bundleVersion", BundleVersion), a("device", Device);
  a("deviceType", DeviceType), a("platform", Platform), a("advertisingId", AdvertisingId), a("vendorId", VendorId);
  a("locale", Locale), a("localCurrency", LocalCurrency);
  a("systemMemory", SystemMemory), a("graphicsMemory", GraphicsMemory), a("attributes", Attributes);
}

// Phones and tablets become Handheld, desktops Desktop and the rest Unknown; Console isn't
// returned from here.
static InstallationDeviceType TypeOfDevice(services::DeviceType type) {
  using services::DeviceType;
  if (type == DeviceType::Phone || type == DeviceType::Tablet) return InstallationDeviceType::Handheld;
  return type == DeviceType::Desktop ? InstallationDeviceType::Desktop : InstallationDeviceType::Unknown;
}
// A snapshot: the attributes are copied, so later changes don't reach a context already made.
// Designated initialisers have to follow the order of the members in the struct.
InstallationContext InstallationContext::Current(bool isDebug) {
  const auto& facts = services::TheDevice().facts;
  return {.BundleId = facts.bundleIdentifier,
          .IsDebug = isDebug,
          .BundleVersion = facts.bundleVersion,
          .Device = facts.model,
          .DeviceType = TypeOfDevice(facts.type),
          .Platform = UserProperties::Platform(),
          .AdvertisingId = UserProperties::AdvertisingId(),
          .VendorId = UserProperties::VendorId(),
          .Locale = facts.locale,
          .LocalCurrency = FactsOf(facts.locale).currency,
          .SystemMemory = facts.systemMemory,
          .GraphicsMemory = facts.graphicsMemory,
          .Attributes = UserProperties::CustomProperties()};
}
}
