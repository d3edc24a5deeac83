#include "debug/LogText.hpp"

namespace cribbage {
std::string WithoutTags(std::string_view text) {
  std::string plain;
  plain.reserve(text.size());
  for (const char c : text) c == '<' ? void(plain += "‹") : plain.push_back(c);
  return plain;
}

// A label may end a line at any tag, so some that change nothing stand in words that no line has room for.
static void AddWord(std::string& text, std::string_view word) {
  static constexpr auto kMayBreak = "<size=27></>";
  static constexpr size_t kRoom = 50, kLetters = 10;
  if (word.size() <= kRoom) return void(text += word);
  size_t letters = 0;
  bool isTag = false;
  for (const char c : word) {
    const bool begins = (uint8_t(c) & 0xc0) != 0x80;  // a letter, not the rest of one
    if (!isTag && begins && ++letters % kLetters == 0) text += kMayBreak;
    text += c;
    isTag = c == '<' || (isTag && c != '>');
  }
}
std::string WithBreaks(std::string_view marked) {
  std::string text;
  for (size_t from = 0; from < marked.size();) {
    const size_t end = std::min(marked.find_first_of(" \n", from), marked.size());
    AddWord(text, marked.substr(from, end - from));
    if (end < marked.size()) text += marked[end];
    from = end + 1;
  }
  return text;
}
}
