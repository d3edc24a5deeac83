#include "app/utils/TextFormat.hpp"

#include <fmt/format.h>

#include <cmath>
#include <stdexcept>

namespace cribbage {
static int Digits(std::string_view format, int otherwise) {
  return format.size() < 2 ? otherwise : std::stoi(std::string(format.substr(1)));
}

static std::string Real(double number, int decimals, const NumberStyle& style, bool grouped) {
  std::string text = fmt::format("{:.{}f}", std::abs(number), decimals);
  auto point = text.find('.');
  if (point != text.npos)
    text.replace(point, 1, style.decimal);
  else
    point = text.size();
  if (grouped)
    for (size_t at = point; at > 3; at -= 3) text.insert(at - 3, style.group);
  const bool isZero = text.find_first_of("123456789") == text.npos;
  return number < 0 && !isZero ? "-" + text : text;
}

std::string FormatValue::As(std::string_view format, const NumberStyle& style) const {
  if (auto* text = std::get_if<std::string>(&value)) return *text;
  const auto* whole = std::get_if<int64_t>(&value);
  const double number = whole ? double(*whole) : std::get<double>(value);
  if (format.empty()) return whole ? std::to_string(*whole) : fmt::format("{}", number);
  if (format.find_first_not_of('0') == format.npos) return fmt::format("{:0{}.0f}", number, format.size());
  switch (format[0]) {
    case 'D':
      if (whole) return fmt::format("{:0{}}", *whole, Digits(format, 1));
      break;
    case 'F': return Real(number, Digits(format, 2), style, false);
    case 'N': return Real(number, Digits(format, 2), style, true);
  }
  throw std::invalid_argument(fmt::format("no format '{}' for {}", format, number));
}

std::string FormatText(std::string_view pattern, const std::vector<FormatValue>& values, const NumberStyle& style) {
  std::string text;
  for (size_t i = 0; i < pattern.size(); ++i) {
    const char c = pattern[i];
    if (c != '{' && c != '}') {
      text += c;
    } else if (i + 1 < pattern.size() && pattern[i + 1] == c) {
      text += c, ++i;
    } else {
      const auto end = pattern.find('}', i);
      if (c == '}' || end == pattern.npos) throw std::invalid_argument("a brace without its partner");
      const auto place = pattern.substr(i + 1, end - i - 1);
      const auto colon = place.find(':');
      const auto format = colon == place.npos ? std::string_view() : place.substr(colon + 1);
      text += values.at(std::stoul(std::string(place.substr(0, colon)))).As(format, style);
      i = end;
    }
  }
  return text;
}
}
