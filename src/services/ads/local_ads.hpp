#pragma once
#include <string>
#include <vector>

#include "base/archive.hpp"
#include "base/enums.hpp"

namespace services {
// How the local ad network behaves. Consent: the law of the player's country lets it ask.
ENUMERATION(LocalAdState, Well, None, Slow, Silent, Broken, Consent)
ENUMERATION(VideoAnswer, Ask, Watched, Closed, None)

// The ad network of this machine: a little theatre that tells small truths about cribbage.
struct LocalAds {
  static inline LocalAdState state = LocalAdState::Well;
  static inline VideoAnswer video = VideoAnswer::Ask;  // of itself, without a sheet
};

// What was loaded, shown and paid. It stands among the preferences, so that it is written together with what the game
// made of it.
struct AdRecord {
  std::string time, unit, format, what;  // "loaded", "displayed", "watched", "closed", ..
  std::string act, place;
  double revenue = 0;
  void Fields(Archive& a);
};
struct AdBook {
  static inline int kept = 500;  // the newest: all preferences are read at each start
  static void Write(AdRecord record);
  static std::vector<AdRecord> All();
  // What the network has been told of the player, by name.
  static void Know(const std::string& what, const std::string& value);
  static std::vector<std::pair<std::string, std::string>> Known();
};
}
