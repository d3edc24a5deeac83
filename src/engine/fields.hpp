#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "base/enums.hpp"
#include "engine/object.hpp"

// What a component shows to the text files: FIELDS(Base, value, child, trigger, &Class::Operation).
namespace engine {
class Machine;

// Starts a change of state in the machine of its object; latched until a state uses it.
class Trigger {
 public:
  Trigger() = default;
  explicit Trigger(std::string name) : name(std::move(name)) {}  // where the states write it otherwise than the field
  void Set() const;
  void Reset() const;

 private:
  friend class Builder;
  friend class FieldList;
  Ref<Machine> machine;
  std::string name;
};
struct View {
  std::string name;  // of a template that code makes later
};

// Each returns what is wrong, or nothing. A type of your own joins with a Read beside it.
std::string Read(const std::string& text, float& x);  // also a name from the theme
std::string Read(const std::string& text, double& x);
std::string Read(const std::string& text, int& x);
std::string Read(const std::string& text, bool& x);
std::string Read(const std::string& text, std::string& x);
std::string Read(const std::string& text, View& x);
std::string Read(const std::string& text, Vec& x);
std::string Read(const std::string& text, std::array<float, 4>& sides);  // all | sides, ends | left, top, right, bottom
std::string ReadName(const std::string& text, const EnumNames& names, int& x);
template <Named E>
std::string Read(const std::string& text, E& x) {
  int value = int(x);
  auto wrong = ReadName(text, NamesOf(x), value);
  x = E(value);
  return wrong;
}
std::vector<std::string> SplitList(const std::string& text);  // "a, b, c"
template <class T>
std::string Read(const std::string& text, std::vector<T>& list) {
  list.clear();
  for (auto& part : SplitList(text))
    if (auto wrong = Read(part, list.emplace_back()); !wrong.empty()) return wrong;
  return {};
}

// In FIELDS: a child that may be missing, and the operation with which an animated screen ends.
template <class T>
struct Optional {
  explicit Optional(T& ref) : ref(ref) {}
  T& ref;
};
template <class C>
struct Ends {
  explicit Ends(void (C::*operation)()) : operation(operation) {}
  void (C::*operation)();
};

struct Field {
  enum Kind { Value, Child, Signal, Operation } kind = Value;
  std::string_view name;
  void* at = nullptr;
  const std::type_info* type = nullptr;
  std::string (*read)(void* at, const std::string& text) = nullptr;
  bool (*bind)(void* at, Object& child) = nullptr;  // false: the child lacks the component
  bool many = false, optional = false, ends = false;
  std::function<void()> call;
};

class FieldList {
 public:
  explicit FieldList(Component* owner) : owner(owner) {}
  std::vector<Field> all;
  Field* Find(std::string_view name, Field::Kind kind);
  template <class... X>
  void Add(const std::vector<std::string>& names, X&&... x) {
    size_t i = 0;
    (One(names[i++], x), ...);
  }

 private:
  template <class T>
  void One(std::string_view name, T& x) {
    all.push_back({.name = name, .at = &x, .type = &typeid(T), .read = [](void* at, const std::string& text) {
                     return Read(text, *static_cast<T*>(at));
                   }});
  }
  void One(std::string_view name, Trigger& x) {
    all.push_back({.kind = Field::Signal, .name = x.name.empty() ? name : x.name, .at = &x});
  }
  template <class T>
  static T* Part(Object& child) {
    if constexpr (std::is_same_v<T, Object>)
      return &child;
    else
      return child.Get<T>();
  }
  template <class T>
  void One(std::string_view name, Ref<T>& x) {
    all.push_back(
        {.kind = Field::Child, .name = name, .at = &x, .type = &typeid(T), .bind = [](void* at, Object& child) {
           auto* part = Part<T>(child);
           *static_cast<Ref<T>*>(at) = part;
           return part != nullptr;
         }});
  }
  template <class T>
  void One(std::string_view name, std::vector<Ref<T>>& x) {  // what stands in the child of that name, in order
    all.push_back({.kind = Field::Child,
                   .name = name,
                   .at = &x,
                   .type = &typeid(T),
                   .bind =
                       [](void* at, Object& child) {
                         auto* part = Part<T>(child);
                         if (part) static_cast<std::vector<Ref<T>>*>(at)->push_back(part);
                         return part != nullptr;
                       },
                   .many = true});
  }
  template <class T>
  void One(std::string_view name, Optional<T>& x) {
    One(name, x.ref), all.back().optional = true;
  }
  template <class C>
  void One(std::string_view name, void (C::*& operation)()) {
    all.push_back({.kind = Field::Operation, .name = name, .call = [c = static_cast<C*>(owner), operation] {
                     (c->*operation)();
                   }});
  }
  template <class C>
  void One(std::string_view name, Ends<C>& x) {
    One(name, x.operation), all.back().ends = true;
  }
  Component* owner;
};

std::vector<std::string> FieldNames(const char* list);  // "text, m_next, Ends(&Dialog::Closed)": text, next, Closed
#define FIELDS(Base, ...)                                       \
  void ListFields(engine::FieldList& fieldList) override {      \
    static const auto names = engine::FieldNames(#__VA_ARGS__); \
    Base::ListFields(fieldList);                                \
    fieldList.Add(names, __VA_ARGS__);                          \
  }
}
