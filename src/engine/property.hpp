#pragma once
#include "engine/animation.hpp"
#include "engine/fields.hpp"

namespace engine {
struct FoundField {
  Ref<Component> owner;
  Field field;
};
FoundField FindField(Object& object, std::string_view name, Field::Kind kind);  // owner absent: there is none
Object* FindTarget(Object& from, const std::string& path);                      // "." is itself

// Something that a clip can move: a number or colour glides, all else changes at its times.
class Property {
 public:
  std::string Check(const Clip::Track& track) const;  // what is wrong with its values
  void Show(const Clip::Track& track, float at) const;

 private:
  friend std::optional<Property> FindProperty(Object& object, std::string_view name);
  bool Alive() const { return object && (!field.field.at || field.owner); }
  Ref<Object> object;
  FoundField field;
  float* number = nullptr;
  bool isActive = false;
};
std::optional<Property> FindProperty(Object& object, std::string_view name);
std::vector<std::string> PropertyNames(Object& object);
}
