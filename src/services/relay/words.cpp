#include "services/relay/words.hpp"

namespace services {
static void Append(std::string& to, uint32_t number) {
  for (int i = 0; i < 4; ++i) to += char(number >> 8 * i);
}
static uint32_t NumberAt(std::string_view from) {
  uint32_t number = 0;
  for (int i = 4; i-- > 0;) number = number << 8 | uint8_t(from[size_t(i)]);
  return number;
}

std::string Packed(const RelayValue& value) {
  std::string packed(1, char('0' + value.index()));
  if (const auto* text = std::get_if<std::string>(&value)) packed += *text;
  if (const auto* number = std::get_if<int32_t>(&value)) Append(packed, uint32_t(*number));
  if (const auto* bytes = std::get_if<Bytes>(&value)) packed += bytes->data;
  return packed;
}
std::optional<RelayValue> UnpackedValue(std::string_view packed) {
  if (packed.empty()) return std::nullopt;
  const std::string rest(packed.substr(1));
  switch (packed[0]) {
    case '0': return RelayValue();
    case '1': return rest;
    case '2': return rest.size() == 4 ? std::optional<RelayValue>(int32_t(NumberAt(rest))) : std::nullopt;
    case '3': return Bytes{rest};
    default: return std::nullopt;
  }
}

std::string Framed(std::string_view message) {
  std::string framed;
  framed.reserve(message.size() + 4);
  Append(framed, uint32_t(message.size()));
  return framed.append(message);
}
bool Unframer::Take(std::string_view bytes, const std::function<void(std::string_view)>& handler, size_t most) {
  std::string joined;  // the handler may end whoever owns this
  if (!rest.empty()) bytes = joined = std::exchange(rest, {}).append(bytes);
  while (bytes.size() >= 4) {
    const size_t size = NumberAt(bytes);
    if (size > most) return false;
    if (bytes.size() - 4 < size) break;
    handler(bytes.substr(4, size));
    bytes.remove_prefix(4 + size);
  }
  rest = bytes;
  return true;
}
}
