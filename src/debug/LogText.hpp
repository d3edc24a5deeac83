#pragma once
#include <string>
#include <string_view>

// Logs as a label shows them: they are text, not markup, and a long word breaks where the sheet ends.
namespace cribbage {
std::string WithoutTags(std::string_view text);
std::string WithBreaks(std::string_view marked);  // of a text that may hold tags
inline std::string ShownLog(std::string_view text) { return WithBreaks(WithoutTags(text)); }
}
