#pragma once
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace cribbage {
// How a language writes numbers.
struct NumberStyle {
  std::string group = ",", decimal = ".";
};

// A value for a place in a text. Formats: D4 (0042), F2 (1.50), N0 (12,480), 000; without one as it stands.
class FormatValue {
 public:
  FormatValue(std::integral auto number) : value(int64_t(number)) {}
  FormatValue(std::floating_point auto number) : value(double(number)) {}
  FormatValue(std::string_view text) : value(std::string(text)) {}
  FormatValue(const std::string& text) : value(text) {}
  FormatValue(const char* text) : value(std::string(text)) {}
  std::string As(std::string_view format, const NumberStyle& style = {}) const;  // throws for an unknown format

 private:
  std::variant<int64_t, double, std::string> value;
};

// Fills "{0}:{1:D2}"; {{ and }} are braces. Throws for a place without a value.
std::string FormatText(std::string_view pattern, const std::vector<FormatValue>& values, const NumberStyle& style = {});
}
