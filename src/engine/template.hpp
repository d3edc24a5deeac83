#pragma once
#include "engine/fields.hpp"

// Objects made from assets/views/*.view. A folder before a name is allowed and ignored.
namespace engine {
std::unique_ptr<Object> Build(const std::string& view);       // without life, until it is added somewhere
Object& Make(const std::string& view, Object& parent);        // alive at once, unless the template is inactive
Object& Open(const std::string& view);                        // as a root object of the scene loaded last
std::unique_ptr<Object> BuildScene(const std::string& view);  // what World::Load shows

bool HasView(const std::string& view);
const std::vector<std::string>& ViewNames();
void AddView(const std::string& name, const std::string& text);  // one that is no file

// Makes the class T known to the templates under its own name.
#define REGISTER(T)                 \
  static const bool registered##T = \
      engine::Register(#T, typeid(T), []() -> std::unique_ptr<engine::Component> { return std::make_unique<T>(); });
using ComponentMaker = std::unique_ptr<Component> (*)();
bool Register(const char* name, const std::type_info& type, ComponentMaker make);
const std::string& TypeName(const std::type_info& type);

// The same by component: T's own view, or any other that holds a T.
template <class T>
T& Holding(Object& made) {
  if (auto* part = made.GetInChildren<T>(true)) return *part;
  throw std::runtime_error(made.name + " has no " + TypeName(typeid(T)));
}
template <class T>
T& Make(Object& parent) {
  return Holding<T>(Make(TypeName(typeid(T)), parent));
}
template <class T>
T& Make(const std::string& view, Object& parent) {
  return Holding<T>(Make(view, parent));
}
template <class T>
T& Open() {
  return Holding<T>(Open(TypeName(typeid(T))));
}
template <class T>
T& Open(const std::string& view) {
  return Holding<T>(Open(view));
}
}
