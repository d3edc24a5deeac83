#pragma once
#include "base/archive.hpp"

namespace base {
// An amount of real money, exact to the millionth: 4.99 stays 4.99, and a thousand small sums add up.
class Money {
 public:
  static constexpr int64_t kUnit = 1'000'000;
  constexpr Money() = default;
  explicit Money(double amount);              // of what only comes as a number
  static Money Parse(std::string_view text);  // "4.99"; throws for anything else
  static constexpr Money Millionths(int64_t millionths) { return Money(millionths, 0); }

  int64_t Millionths() const { return millionths; }
  double Real() const { return double(millionths) / kUnit; }
  std::string Text() const;  // with a point and no more digits than it needs: "4.99", "1000"

  Money operator+(Money other) const { return Millionths(millionths + other.millionths); }
  Money operator-(Money other) const { return Millionths(millionths - other.millionths); }
  Money& operator+=(Money other) { return *this = *this + other; }
  Money operator*(Money factor) const;  // a share or a count, exact too: Money(.85)
  Money operator/(int64_t parts) const { return Millionths(millionths / parts); }
  auto operator<=>(const Money&) const = default;
  void Fields(Archive& a) { a("millionths", millionths); }

 private:
  constexpr Money(int64_t millionths, int) : millionths(millionths) {}
  int64_t millionths = 0;
};
}
