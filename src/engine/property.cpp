#include "engine/property.hpp"

#include "engine/theme.hpp"

namespace engine {
FoundField FindField(Object& object, std::string_view name, Field::Kind kind) {
  for (auto& component : object.Components()) {
    if (!component->Alive()) continue;
    FieldList list(component.get());
    component->ListFields(list);
    if (auto* field = list.Find(name, kind)) return {component.get(), *field};
  }
  return {};
}
Object* FindTarget(Object& from, const std::string& path) { return path == "." ? &from : from.Find(path); }

static float* ObjectNumber(Object& o, std::string_view name) {
  if (name == "x") return &o.shift.x;
  if (name == "y") return &o.shift.y;
  if (name == "scale") return &o.scale;
  if (name == "turn") return &o.turn;
  if (name == "yaw") return &o.yaw;
  if (name == "alpha") return &o.alpha;
  if (name == "width") return &o.place.size.x;
  if (name == "height") return &o.place.size.y;
  return nullptr;
}

std::optional<Property> FindProperty(Object& object, std::string_view name) {
  Property found;
  found.object = object;
  found.number = ObjectNumber(object, name);
  found.isActive = name == "active";
  if (found.number || found.isActive) return found;
  found.field = FindField(object, name, Field::Value);
  if (!found.field.owner) return std::nullopt;
  if (*found.field.field.type == typeid(float)) found.number = static_cast<float*>(found.field.field.at);
  return found;
}
std::vector<std::string> PropertyNames(Object& object) {
  std::vector<std::string> names{"x", "y", "scale", "turn", "yaw", "alpha", "active", "width", "height"};
  for (auto& component : object.Components()) {
    FieldList list(component.get());
    component->ListFields(list);
    for (auto& field : list.all)
      if (field.kind == Field::Value) names.emplace_back(field.name);
  }
  return names;
}

std::string Property::Check(const Clip::Track& track) const {
  float number_ = 0;
  bool active = false;
  for (auto& key : track.keys) {
    const auto wrong = number     ? Read(key.text, number_)
                       : isActive ? Read(key.text, active)
                                  : field.field.read(field.field.at, key.text);
    if (!wrong.empty()) return wrong;
  }
  return {};
}

static float Glide(const Clip::Track& track, float at, size_t& before) {
  before = 0;
  while (before + 1 < track.keys.size() && track.keys[before + 1].at <= at) ++before;
  if (before + 1 == track.keys.size() || at <= track.keys[before].at) return 0;
  const float from = track.keys[before].at, to = track.keys[before + 1].at;
  return Eased(track.ease, (at - from) / (to - from));
}

void Property::Show(const Clip::Track& track, float at) const {
  if (!Alive()) return;
  size_t before = 0;
  const float t = Glide(track, at, before);
  const auto& key = track.keys[before];
  const auto& next = track.keys[std::min(before + 1, track.keys.size() - 1)];
  if (number) {
    *number = key.number + (next.number - key.number) * t;
  } else if (isActive) {
    object->SetActive(key.text == "yes");
  } else if (*field.field.type == typeid(Color)) {
    Color from, to;
    Read(key.text, from), Read(next.text, to);
    *static_cast<Color*>(field.field.at) = Mixed(from, to, t);
  } else {
    field.field.read(field.field.at, key.text);
  }
}
}
