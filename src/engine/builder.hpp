#pragma once
#include "engine/blueprint.hpp"
#include "engine/machine.hpp"

namespace engine {
// Turns one blueprint into objects: values first, then children for the fields that ask for them, then machines.
class Builder {
 public:
  std::unique_ptr<Object> Run(const Blueprint& from);

 private:
  struct Part {
    Object* object;
    const Blueprint* from;
    std::vector<FieldList> fields;  // one list a component
    std::vector<std::pair<Field*, const Blueprint::Value*>> paths;
    Field* Find(std::string_view name, Field::Kind kind);
    std::vector<std::string> Known(Field::Kind kind) const;
    std::string Types() const;
  };
  std::unique_ptr<Object> BuildObject(const Blueprint& from);
  void SetValue(Part& part, const Blueprint::Value& value);
  void BindChildren(Part& part);
  void BindChild(Part& part, Field& field);
  void BuildMachine(Part& part);

  std::vector<Part> parts;
};

void CheckMachine(Object& object, const Blueprint& from);
std::string SuggestChild(const Object& o, const std::string& name);
std::vector<std::pair<std::string, std::string>> PlaceHelp();  // what every object may be given, with its form
}
