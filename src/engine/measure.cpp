/*
 * Estimates the size of a text from its count of letters.
 */
#include "engine/painter.hpp"

namespace engine {
// FIXME: guesses until the fonts are there.
Vec MeasureText(const std::string& rich, const TextStyle& style, float width) {
  float letters = 0;
  bool tag = false;
  // The closing > ends a tag without counting as a letter: a<b>c gives 2.
  for (char c : rich) tag = c == '<' || (tag && c != '>'), letters += !tag && c != '>';
  const float line = letters * style.size * .52f;
  const float lines = width > 0 ? std::max(1.f, std::ceil(line / width)) : 1;
  return {width > 0 && lines > 1 ? width : line, lines * style.size * 1.2f};
}
}
