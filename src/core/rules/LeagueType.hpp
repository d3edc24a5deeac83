#pragma once
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(LeagueType, None, Beginner, Normal, Pro, Expert, Master, Elite, Ultimate, Coal = 10, Bronze, Silver, Gold,
            Platinum, Diamond, Plutonium, PlutoniumII, PlutoniumIII, Adamantine, AdamantineII, AdamantineIII, Obsidian,
            ObsidianII, ObsidianIII, Uranium, UraniumII, UraniumIII)
}
