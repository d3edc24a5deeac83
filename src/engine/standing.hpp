#pragma once
#include "engine/object.hpp"

namespace engine {
// Size and place of an object on the screen, handed down while the tree is walked.
struct Standing {
  Vec size;
  Transform toScreen;
};
Box RectIn(const Place& place, Vec room);
Standing StandIn(const Object& object, const Standing& parent);
Standing StandingOf(const Object* object);  // null: the screen
}
