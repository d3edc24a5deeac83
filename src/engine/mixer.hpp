/*
 * Folds values one by one into a 64-bit sum; compound types go in field by field through the same
 * operator.
 */
#pragma once
#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/theme.hpp"

namespace engine {
// One number for all that something is made of, the same in every process.
class Mixer {
 public:
  template <class T>
  Mixer& operator<<(const T& value) {
    // Whatever converts to a string_view goes in by its letters, so a std::string and a literal of
    // the same text count alike.
    if constexpr (std::is_same_v<T, Color>)
      Add(uint32_t(value.r) << 24 | uint32_t(value.g) << 16 | uint32_t(value.b) << 8 | value.a);
    else if constexpr (std::is_same_v<T, Surface>)
      *this << value.top << value.bottom << value.border << value.borderLow << value.line << value.glow << value.radius
            << value.width << value.shadow << value.inset << value.grain;
    else if constexpr (std::is_same_v<T, TextStyle>)
      *this << value.font << value.size << value.outline << value.spacing << value.color << value.low
            << value.outlineColor;
    else if constexpr (std::is_convertible_v<const T&, std::string_view>)
      Add(std::hash<std::string_view>()(value));
    else
      Add(std::hash<T>()(value));
    return *this;
  }
  uint64_t sum = 0x9e3779b97f4a7c15u;

 private:
  // The product makes order matter, and the shift brings its high bits down to the low ones.
  void Add(uint64_t x) { sum = (sum ^ x) * 0xff51afd7ed558ccdu, sum ^= sum >> 32; }
};
}
