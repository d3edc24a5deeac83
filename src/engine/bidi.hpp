#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {
// Hebrew, Arabic and others run from right to left, and stand among texts that don't.
bool RunsBackwards(std::u32string_view text);  // any of it

struct TextRun {
  size_t from, to;
  bool backwards;
};
std::vector<TextRun> RunsOf(std::u32string_view line);  // as they stand, from left to right
std::u32string Backwards(std::u32string_view run);      // marks stay behind their letters, brackets turn round
std::u32string Joined(std::u32string_view word);        // Arabic letters in the form that their neighbours ask for
}
