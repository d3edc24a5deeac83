#include "base/secrets.hpp"

#include <algorithm>

namespace base {
bool IsSecret(std::string_view key) {
  std::string low(key);
  std::transform(low.begin(), low.end(), low.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
  for (auto* end : {"token", "ticket", "password", "authorization", "customid", "installationid", "advertisingid",
                    "vendorid", "receipt", "signature", "email"})
    if (low.ends_with(end)) return true;
  return low == "pass";
}

Json WithoutSecrets(Json value) {
  if (value.is_object()) {
    for (auto& [key, member] : value.items()) member = IsSecret(key) ? Json("***") : WithoutSecrets(std::move(member));
  } else if (value.is_array()) {
    for (auto& element : value) element = WithoutSecrets(std::move(element));
  } else if (value.is_string()) {
    const auto& text = value.get_ref<const std::string&>();
    if (text.starts_with('{') || text.starts_with('['))
      if (auto inner = ParseJson(text)) return WithoutSecrets(std::move(*inner)).dump();
  }
  return value;
}
}
