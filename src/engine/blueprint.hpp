#pragma once
#include "engine/animation.hpp"
#include "engine/template.hpp"

namespace engine {
// A template as it was read, with everything it includes.
struct Blueprint {
  struct Type {
    std::string name;
    ComponentMaker make;
  };
  struct Value {
    std::string name, text;
    Where where;
  };
  std::string name;
  Where where;
  bool part = false;   // only ever included: not checked by itself
  bool scene = false;  // its children are the root objects of a scene
  std::vector<Type> components;
  std::vector<Value> values;
  std::vector<Blueprint> children;
  std::shared_ptr<Animation> animation;

  Blueprint* Find(std::string_view path, bool* twice = nullptr);  // the nearest below, as Object::Find
};
const Blueprint& Load(const std::string& view);    // throws for an unknown one
const std::vector<std::string>& ViewsOfOneName();  // a finding for each but the first
const std::map<std::string, ComponentMaker>& ComponentTypes();
}
