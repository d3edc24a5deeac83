#include "base/money.hpp"

#include <charconv>
#include <cmath>

namespace base {
Money::Money(double amount) {
  const double rounded = std::round(amount * kUnit);
  if (!(std::abs(rounded) < 9e18)) throw std::invalid_argument(fmt::format("{} is no amount of money", amount));
  millionths = int64_t(rounded);
}

Money Money::Parse(std::string_view text) {
  double amount = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), amount, std::chars_format::fixed);
  if (error != std::errc() || end != text.data() + text.size())
    throw std::invalid_argument(fmt::format("'{}' is no amount of money", text));
  return Money(amount);
}

std::string Money::Text() const {
  const auto size = millionths < 0 ? -uint64_t(millionths) : uint64_t(millionths);
  auto text = fmt::format("{}{}.{:06}", millionths < 0 ? "-" : "", size / kUnit, size % kUnit);
  text.erase(text.find_last_not_of('0') + 1);
  if (text.back() == '.') text.pop_back();
  return text;
}

Money Money::operator*(Money factor) const {
  const __int128 product = __int128(millionths) * factor.millionths, half = product < 0 ? -kUnit / 2 : kUnit / 2;
  return Millionths(int64_t((product + half) / kUnit));
}
}
