#include "app/localization/Pseudolocalizer.hpp"

#include <fmt/format.h>

#include "base/random.hpp"
#include "base/unicode.hpp"

namespace cribbage {
static std::u32string_view LigaturesOf(char32_t letter) {
  switch (letter) {
    case U'O': return U"Œ";
    case U'o': return U"œ";
    case U'A': return U"Æ";
    case U'a': return U"æ";
    case U'S': return U"ẞ";
    case U's': return U"ß";
    case U'E': return U"ŒÆ";
    case U'e': return U"œæ";
    default: return {};
  }
}
static char32_t AnyOf(std::u32string_view characters) {
  return characters[size_t(Rng().Range(0, int(characters.size())))];
}

std::string Pseudolocalizer::PseudolocalizeString(std::string_view text) {
  std::u32string foreign;
  for (const char32_t c : ToCharacters(text)) {
    const auto ligatures = LigaturesOf(c);
    if (!ligatures.empty() && Rng().Range(0, 2) == 0) {
      foreign += AnyOf(ligatures);
      continue;
    }
    foreign += c;
    if (IsLetter(c)) foreign += AnyOf(U"\u0300\u0301\u0302\u0303\u0308\u0327");
  }
  return fmt::format("[[¿¡{}¡¿]]", Composed(ToUtf8(foreign)));
}
}
