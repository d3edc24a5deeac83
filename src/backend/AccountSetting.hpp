#pragma once
#include <string>

namespace cribbage {
// What a player has answered or seen once counts on all his devices: a number, kept under his id and with the account.
struct AccountSetting {
  const char* key;
  int Get(int otherwise = 0) const;
  void Set(int value) const;
};

// The same for a flag. True when this is the first time on any device, and it is the last.
bool IsFirstTimeAnywhere(const std::string& flag);
}
