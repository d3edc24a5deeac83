#include "services/device.hpp"

namespace services {
void DeviceFacts::Fields(Archive& a) {
  a("platform", platform);
  a("store", store);
  a("type", type);
  a("locale", locale);
  a("model", model);
  a("operatingSystem", operatingSystem);
  a("bundleVersion", bundleVersion);
  a("bundleIdentifier", bundleIdentifier);
  a("advertisingId", advertisingId);
  a("uniqueId", uniqueId);
  a("apiLevel", apiLevel);
  a("systemMemory", systemMemory);
  a("graphicsMemory", graphicsMemory);
}

void Device::Report(Reachability now) {
  if (std::exchange(reported, now) != now) reachabilityUpdated.Raise(now);
}
Device& TheDevice() {
  static auto& device = *new Device;
  return device;
}
}
