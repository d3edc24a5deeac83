#pragma once
#include <vector>

#include "app/records/ItemInstance.hpp"
#include "engine/task.hpp"

namespace cribbage {
// What the player has. Asks until somebody answers, so that no silence is taken for "nothing".
engine::Task<std::vector<ItemInstance>> AnsweredInventory();
}
