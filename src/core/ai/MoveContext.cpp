/*
 * Stores and finds a move's facts in a short list that is searched from front to back. At adds a
 * missing key, so a key occurs only once.
 */
#include "core/ai/MoveContext.hpp"

#include "base/type_name.hpp"

namespace cribbage {
const MoveContext::Value* MoveContext::Find(std::string_view key) const {
  for (auto& [name, value] : values)
    if (name == key) return &value;
  return nullptr;
}
MoveContext::Value& MoveContext::At(std::string_view key) {
  // The cast is sound because this method itself is called on a context that may be changed.
  if (const Value* found = Find(key)) return const_cast<Value&>(*found);
  // The 0 is a placeholder that Set or List replaces.
  return values.emplace_back(key, 0).second;
}
CardList& MoveContext::List(std::string_view key) {
  Value& value = At(key);
  if (auto* list = std::get_if<CardList>(&value)) return *list;
  // A value of another type is thrown away and an empty list put in its place.
  return value.emplace<CardList>();
}

static std::string TextOf(const MoveContext::Value& value) {
  if (auto* number = std::get_if<int>(&value)) return std::to_string(*number);
  if (auto* card = std::get_if<const PlayingCard*>(&value)) return (*card)->Identifier();
  return fmt::format("list of {} cards", std::get<CardList>(value).size());
}
void MoveContext::RefuseAs(const std::type_info& type, std::string_view key, const Value& value) {
  throw std::invalid_argument(
      fmt::format("TryGetAs key [{}] expected [{}] got a [{}]", key, TypeName(type), TextOf(value)));
}
}
