#include "debug/LogText.hpp"

namespace cribbage {
std::string WithoutTags(std::string_view text) {
  std::string plain;
  plain.reserve(text.size());
  for (const char c : text) c == '<' ? void(plain += "‹") : plain.push_back(c);
  return plain;
}

// A label may end a line at any tag, so one that changes nothing stands in long words.
std::string WithBreaks(std::string_view marked) {
  static constexpr auto kMayBreak = "<size=27></>";
  static constexpr int kLetters = 12;
  std::string text;
  int letters = 0;
  bool isTag = false;
  for (const char c : marked) {
    const bool isLetter = (uint8_t(c) & 0xc0) != 0x80;
    if (!isTag && isLetter && letters >= kLetters && c != ' ' && c != '\n') text += kMayBreak, letters = 0;
    text += c;
    isTag = c == '<' || (isTag && c != '>');
    letters = c == ' ' || c == '\n' || isTag || c == '>' ? 0 : letters + isLetter;
  }
  return text;
}
}
