#pragma once
#include <string>

#include "base/archive.hpp"
#include "base/event.hpp"

// The device, the installed package and the store it came from, as the platform would tell them.
namespace services {
ENUMERATION(RuntimePlatform, Android, IPhonePlayer, WebGLPlayer, Editor)  // Editor: the desktop's own answers
ENUMERATION(InstallStore, None, Google, Amazon, Apple)
ENUMERATION(DeviceType, Uninitialized, Phone, Tablet, Desktop, Web, Unknown)
ENUMERATION(Reachability, Unknown, NotReachable, ReachableViaWiFi, ReachableViaWWAN)

struct DeviceFacts {
  RuntimePlatform platform = RuntimePlatform::Android;
  InstallStore store = InstallStore::Google;
  DeviceType type = DeviceType::Phone;
  std::string locale = "en-US", model = "Local Phone", operatingSystem = "Android OS 13";
  std::string bundleVersion = "1.8.5", bundleIdentifier = "com.corvane.cribbage", advertisingId, uniqueId;
  float apiLevel = 33;
  int systemMemory = 4096, graphicsMemory = 1024;  // megabytes
  void Fields(Archive& a);
};

class Device {
 public:
  DeviceFacts facts;
  std::string clipboard;
  Event<Reachability> reachabilityUpdated;
  void Report(Reachability now);  // the operating system's word; at first it has none
  Reachability LastReport() const { return reported; }

 private:
  Reachability reported = Reachability::Unknown;
};
Device& TheDevice();
}
