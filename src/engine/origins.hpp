#pragma once
#include "engine/blueprint.hpp"

namespace engine {
// Remembers which line of which template made an object, for findings about running screens.
class Origins {
 public:
  static void Keep();  // of what is made from now on
  static void Note(const Object& made, const Blueprint& from, bool isRoot);
  // "file:line: path: what is wrong", with the line that a maker of screens would change.
  static std::string Finding(const Object& object, const std::string& what);
};
}
