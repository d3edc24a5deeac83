/*
 * Stores a reason as optional text, so that none stays distinct from empty words.
 */
#include "core/rules/Reason.hpp"

namespace cribbage {
void Reason::Member(base::Archive& a, const char* name) {
  std::optional<std::string> text;
  if (*this) text = View();
  a(name, text);
  if (a.Reading()) *this = text ? Reason(*text) : Reason();
}
}
