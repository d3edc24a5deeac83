#pragma once

// What base offers is at home in the engine and in the game.
namespace base {}
namespace engine {
using namespace base;
}
namespace services {
using namespace base;
}
namespace cribbage {
using namespace base;
}
