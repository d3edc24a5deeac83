#include "base/base64.hpp"

#include <array>
#include <cstdint>
#include <stdexcept>

namespace base {
static constexpr std::string_view kLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (size_t i = 0; i < bytes.size(); i += 3) {
    uint32_t three = 0;
    for (size_t k = 0; k < 3; ++k) three = three << 8 | (i + k < bytes.size() ? uint8_t(bytes[i + k]) : 0);
    for (size_t k = 0; k < 4; ++k) text += i + k <= bytes.size() ? kLetters[three >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

std::string FromBase64(std::string_view text) {
  static const auto values = [] {
    std::array<int8_t, 256> table;
    table.fill(-1);
    for (size_t i = 0; i < kLetters.size(); ++i) table[uint8_t(kLetters[i])] = int8_t(i);
    return table;
  }();
  const size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  if (text.size() % 4) throw std::runtime_error("Base64 of a wrong length");
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  uint32_t bits = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const int value = i >= text.size() - padding ? 0 : values[uint8_t(text[i])];
    if (value < 0) throw std::runtime_error("not Base64");
    bits = bits << 6 | uint32_t(value);
    if (i % 4 == 3) bytes += {char(bits >> 16), char(bits >> 8), char(bits)};
  }
  bytes.resize(bytes.size() - padding);
  return bytes;
}
}
