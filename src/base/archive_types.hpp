#pragma once
#include <fmt/format.h>

#include <charconv>

#include "base/archive.hpp"
#include "base/date.hpp"

// How each kind of value is written and read.
namespace base {
template <class T>
bool Archive::IsDefault(const T& value) {
  if constexpr (IsPointer<T>::value || IsOptional<T>::value)
    return !value;
  else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, Utc>)
    return value == T{};
  else if constexpr (std::is_same_v<T, std::string>)
    return value.empty();
  else if constexpr (std::is_same_v<T, Json>)
    return value.is_null();
  else
    return false;
}

template <class T>
void Archive::PutObject(T& value, const char* tag) {
  Open('{');
  if (tag) Key("$type"), PutText(tag);
  value.Fields(*this);
  Close('}');
}

template <class K>
std::string Archive::KeyText(K key) const {
  if constexpr (Named<K>) {
    if (form.names && IsMember(key)) return std::string(Name(key));
  }
  return fmt::format("{}", static_cast<int64_t>(key));
}
// Named or as a number, whatever the form.
template <class K>
bool Archive::ReadKey(const std::string& text, K& key) {
  if constexpr (std::is_convertible_v<K, std::string>) {
    key = text;
    return true;
  } else {
    if constexpr (Named<K>) {
      if (TryParse(text, key, key)) return true;
    }
    int64_t number = 0;
    const char* end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    key = static_cast<K>(number);
    const bool whole = !text.empty() && rest == end && error == std::errc{} && static_cast<int64_t>(key) == number;
    if (!whole) Problem(fmt::format("no key '{}'", text));
    return whole;
  }
}

template <class T>
void Archive::Put(T& value) {
  if constexpr (std::is_same_v<T, bool>)
    out->append(value ? "true" : "false");
  else if constexpr (std::is_enum_v<T>) {
    if constexpr (Named<T>) {
      if (form.names && IsMember(value)) return PutText(Name(value));
    }
    PutNumber(static_cast<int64_t>(value));
  } else if constexpr (std::is_integral_v<T>)
    PutNumber(static_cast<std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>>(value));
  else if constexpr (std::is_floating_point_v<T>) {
    // A float is written with the digits a float has.
    if constexpr (std::is_same_v<T, float>)
      PutNumber(std::strtod(fmt::format("{}", value).c_str(), nullptr));
    else
      PutNumber(double{value});
  } else if constexpr (std::is_same_v<T, Json>)
    PutJson(value);
  else if constexpr (std::is_convertible_v<T&, std::string_view>)
    PutText(value);
  else if constexpr (std::is_same_v<T, Utc>)
    PutText(ToIso(value));
  else if constexpr (IsPointer<T>::value || IsOptional<T>::value) {
    if (!value)
      out->append("null");
    else
      Put(*value);
  } else if constexpr (std::is_base_of_v<Saved, T>)
    PutObject(value, form.tags ? SavedName(value) : nullptr);
  else if constexpr (Described<T>)
    PutObject(value, nullptr);
  else if constexpr (requires { typename T::mapped_type; }) {
    Open('{');
    for (auto& [key, element] : value) {
      if constexpr (std::is_convertible_v<decltype(key), std::string>)
        Key(key);
      else
        Key(KeyText(key));
      Put(element);
    }
    Close('}');
  } else {
    Open('[');
    for (auto&& element : value) {
      Separate();
      if constexpr (std::is_same_v<T, std::vector<bool>>)
        out->append(element ? "true" : "false");
      else
        Put(const_cast<std::remove_cvref_t<decltype(element)>&>(element));
    }
    Close(']');
  }
}

template <class T>
void Archive::GetObject(const Json& from, T& value) {
  if (!from.is_object()) return void(Wrong(from, "an object"));
  const Json* outer = std::exchange(in, &from);
  const size_t outerHint = std::exchange(hint, 0);
  value.Fields(*this);
  in = outer;
  hint = outerHint;
}

template <class T>
T* Archive::Make(const Json& from) {
  if constexpr (std::is_base_of_v<Saved, T>) {
    if (auto tag = form.tags ? from.find("$type") : from.end(); tag != from.end() && tag->is_string()) {
      const auto make = MakerOf(tag->template get_ref<const std::string&>());
      Saved* object = make ? make() : nullptr;
      auto* made = dynamic_cast<T*>(object);
      if (!made) delete object;
      return made;
    }
  }
  if constexpr (Chosen<T>)
    return T::Choose(from);
  else if constexpr (std::is_default_constructible_v<T>)
    return new T();
  else
    return nullptr;
}

template <class P>
void Archive::GetPointer(const Json& from, P& value) {
  using T = std::remove_reference_t<decltype(*value)>;
  value = {};
  if (from.is_null()) return;
  if (!from.is_object()) return void(Wrong(from, "an object"));
  T* made = Make<T>(from);
  if (!made) return void(Problem("an object without a known and fitting type"));
  value = P(made);
  GetObject(from, *made);
  if constexpr (Recognised<T>) value = T::Recognise(*this, value);
}

template <class T>
void Archive::Get(const Json& from, T& value) {
  if constexpr (std::is_same_v<T, bool>) {
    if (from.is_boolean())
      value = from.get<bool>();
    else
      Wrong(from, "true or false");
  } else if constexpr (std::is_enum_v<T>) {
    if (from.is_number_integer()) {
      auto number = static_cast<std::underlying_type_t<T>>(value);
      Get(from, number);
      value = static_cast<T>(number);
    } else if constexpr (Named<T>) {
      if (!from.is_string() || !TryParse(from.get_ref<const std::string&>(), value, value)) Wrong(from, "a known name");
    } else
      Wrong(from, "a number");
  } else if constexpr (std::is_integral_v<T>) {
    if (!from.is_number_integer()) return void(Wrong(from, "a whole number"));
    if (from.is_number_unsigned() ? !std::in_range<T>(from.get<uint64_t>()) : !std::in_range<T>(from.get<int64_t>()))
      return void(Wrong(from, "a number in range"));
    value = from.get<T>();
  } else if constexpr (std::is_floating_point_v<T>) {
    if (!from.is_number()) return void(Wrong(from, "a number"));
    const double number = from.get<double>();
    if (std::abs(number) > static_cast<double>(std::numeric_limits<T>::max()))
      return void(Wrong(from, "a number in range"));
    value = static_cast<T>(number);
  } else if constexpr (std::is_same_v<T, std::string>) {
    if (from.is_string())
      value = from.get_ref<const std::string&>();
    else if (from.is_null())
      value.clear();
    else
      Wrong(from, "text");
  } else if constexpr (std::is_same_v<T, Utc>) {
    if (!from.is_string() || !FromIso(from.get_ref<const std::string&>(), value)) Wrong(from, "a date");
  } else if constexpr (std::is_same_v<T, Json>)
    value = from;
  else if constexpr (IsPointer<T>::value)
    GetPointer(from, value);
  else if constexpr (IsOptional<T>::value) {
    if (from.is_null()) return value.reset();
    const size_t before = problems.size();
    typename T::value_type read{};
    Get(from, read);
    if (Described<typename T::value_type> || problems.size() == before) value = std::move(read);
  } else if constexpr (Described<T>)
    GetObject(from, value);
  else if constexpr (requires { typename T::mapped_type; }) {
    if (!from.is_object()) return void(Wrong(from, "an object"));
    value.clear();
    for (auto& [name, element] : from.items())
      if (typename T::key_type key{}; ReadKey(name, key)) Get(element, value[key]);
  } else if constexpr (requires { std::tuple_size<T>::value; }) {
    if (!from.is_array()) return void(Wrong(from, "a list"));
    for (size_t i = 0; i < value.size() && i < from.size(); ++i) Get(from[i], value[i]);
  } else {
    if (!from.is_array()) return void(Wrong(from, "a list"));
    value.clear();
    for (auto& element : from) {
      typename T::value_type read{};
      Get(element, read);
      value.insert(value.end(), std::move(read));
    }
  }
}
}
