#pragma once
#include <string>

namespace cribbage {
struct ItemInstance {
  std::string ItemId, ItemInstanceId;
};
}
