#include "engine/builder.hpp"
#include "engine/awaited.hpp"
#include "engine/blueprint.hpp"
#include "engine/check.hpp"
#include "engine/origins.hpp"
#include "engine/property.hpp"
#include "engine/widgets.hpp"
#include "engine/world.hpp"

namespace engine {
struct Anchor {
  const char* name;
  Vec low, high;
};
static const Anchor kAnchors[] = {
    {"center", {.5, .5}, {.5, .5}},   {"top", {.5, 0}, {.5, 0}},       {"bottom", {.5, 1}, {.5, 1}},
    {"left", {0, .5}, {0, .5}},       {"right", {1, .5}, {1, .5}},     {"top-left", {0, 0}, {0, 0}},
    {"top-right", {1, 0}, {1, 0}},    {"bottom-left", {0, 1}, {0, 1}}, {"bottom-right", {1, 1}, {1, 1}},
    {"fill", {0, 0}, {1, 1}},         {"top-row", {0, 0}, {1, 0}},     {"middle-row", {0, .5}, {1, .5}},
    {"bottom-row", {0, 1}, {1, 1}},   {"left-column", {0, 0}, {0, 1}}, {"middle-column", {.5, 0}, {.5, 1}},
    {"right-column", {1, 0}, {1, 1}},
};

static std::string ReadNumbers(const std::string& text, std::initializer_list<float*> to) {
  const auto parts = SplitList(text);
  if (parts.size() != to.size()) return fmt::format("'{}' needs {} numbers", text, to.size());
  size_t i = 0;
  for (float* x : to)
    if (auto wrong = Read(parts[i++], *x); !wrong.empty()) return wrong;
  return {};
}
std::string Read(const std::string& text, Vec& v) { return ReadNumbers(text, {&v.x, &v.y}); }
std::string Read(const std::string& text, std::array<float, 4>& sides) {
  const auto commas = std::count(text.begin(), text.end(), ',');
  if (commas > 1) return ReadNumbers(text, {&sides[0], &sides[1], &sides[2], &sides[3]});
  auto wrong = commas ? ReadNumbers(text, {&sides[0], &sides[1]}) : Read(text, sides[0]);
  if (!commas) sides[1] = sides[0];
  sides[2] = sides[0], sides[3] = sides[1];
  return wrong;
}

static std::string ReadAnchor(Object& o, const std::string& text) {
  std::vector<std::string> known;
  for (auto& anchor : kAnchors) {
    if (text == anchor.name) {
      o.place.low = anchor.low, o.place.high = anchor.high;
      o.place.pivot = (anchor.low + anchor.high) * .5f;
      return {};
    }
    known.push_back(anchor.name);
  }
  return fmt::format("no place '{}'{}", text, Suggest(text, known));
}
static std::string ReadAnchors(Object& o, const std::string& text) {
  Place& p = o.place;
  return ReadNumbers(text, {&p.low.x, &p.low.y, &p.high.x, &p.high.y});
}
static std::string ReadActive(Object& o, const std::string& text) {
  bool on = true;
  auto wrong = Read(text, on);
  o.SetActive(on);
  return wrong;
}

struct PlaceValue {
  const char *name, *help;
  std::string (*read)(Object& o, const std::string& text);
};
#define FROM(member) [](Object& o, const std::string& text) { return Read(text, o.member); }
static const PlaceValue kPlaceValues[] = {
    {"at", "center, top-left, fill, top-row ...", ReadAnchor},
    {"anchors", "left, top, right, bottom, 0 to 1", ReadAnchors},
    {"pivot", "x, y, 0 to 1", FROM(place.pivot)},
    {"pos", "x, y from there", FROM(place.pos)},
    {"size", "width, height", FROM(place.size)},
    {"width", "number", FROM(place.size.x)},
    {"height", "number", FROM(place.size.y)},
    {"inset", "all | sides, ends | left, top, right, bottom", FROM(place.inset)},
    {"grow", "share of what a group has left", FROM(place.grow)},
    {"apart", "yes: a group leaves it alone", FROM(place.apart)},
    {"alpha", "0 to 1", FROM(alpha)},
    {"scale", "number", FROM(scale)},
    {"turn", "degrees", FROM(turn)},
    {"yaw", "degrees about the vertical axis", FROM(yaw)},
    {"active", "yes or no", ReadActive},
};
#undef FROM

static const PlaceValue* FindPlaceValue(std::string_view name) {
  for (auto& value : kPlaceValues)
    if (name == value.name) return &value;
  return nullptr;
}
std::vector<std::pair<std::string, std::string>> PlaceHelp() {
  std::vector<std::pair<std::string, std::string>> help;
  for (auto& value : kPlaceValues) help.emplace_back(value.name, value.help);
  return help;
}

// A text that nobody gave a width takes the column's, and as many lines as it needs.
static void FillColumn(Object& object, const Blueprint& from) {
  auto* label = object.Get<Label>();
  const auto given = [&](std::initializer_list<std::string_view> names) {
    return std::any_of(from.values.begin(), from.values.end(),
                       [&](auto& value) { return std::find(names.begin(), names.end(), value.name) != names.end(); });
  };
  if (!label || given({"at", "anchors", "size", "width", "fit"})) return;
  object.place.low.x = 0, object.place.high.x = 1;
  if (!given({"height"})) label->fit = FitSides::Height;
}

std::unique_ptr<Object> Builder::Run(const Blueprint& from) {
  auto root = BuildObject(from);
  for (auto& part : parts) BindChildren(part);
  for (auto& part : parts) BuildMachine(part);
  return root;
}

std::unique_ptr<Object> Builder::BuildObject(const Blueprint& from) {
  auto object = std::make_unique<Object>(from.name);
  const size_t index = parts.size();
  Origins::Note(*object, from, index == 0);
  parts.push_back({object.get(), &from, {}, {}});
  for (auto& type : from.components) {
    Component& component = object->Attach(type.make());
    parts[index].fields.emplace_back(&component);
    component.ListFields(parts[index].fields.back());
  }
  for (auto& value : from.values) SetValue(parts[index], value);
  for (auto& child : from.children) {
    Object& made = object->AddChild(BuildObject(child));
    if (object->Get<Column>()) FillColumn(made, child);
  }
  return object;
}

Field* Builder::Part::Find(std::string_view name, Field::Kind kind) {
  for (size_t i = fields.size(); i-- > 0;)
    if (auto* field = fields[i].Find(name, kind)) return field;
  return nullptr;
}
std::vector<std::string> Builder::Part::Known(Field::Kind kind) const {
  std::vector<std::string> known;
  for (auto& list : fields)
    for (auto& field : list.all)
      if (field.kind == kind) known.emplace_back(field.name);
  return known;
}
std::string Builder::Part::Types() const {
  std::string types;
  for (auto& type : from->components) types += (types.empty() ? "" : ", ") + type.name;
  return types.empty() ? "an object without components" : types;
}

void Builder::SetValue(Part& part, const Blueprint::Value& value) {
  const auto wrong = [&](const std::string& text) { Report(value.where, part.object->Path(), text); };
  auto* field = part.Find(value.name, Field::Value);
  if (auto* place = FindPlaceValue(value.name)) {
    if (auto text = place->read(*part.object, value.text); !text.empty()) wrong(value.name + ": " + text);
    if (field) wrong(fmt::format("'{}' is also a field of {}: rename that field", value.name, part.Types()));
  } else if (field) {
    if (auto text = field->read(field->at, value.text); !text.empty()) wrong(value.name + ": " + text);
  } else if (auto* child = part.Find(value.name, Field::Child)) {
    std::erase_if(part.paths, [&](auto& path) { return path.first == child; });
    part.paths.emplace_back(child, &value);
  } else if (!part.object->Get<Awaited>()) {
    auto known = part.Known(Field::Value);
    for (auto& name : part.Known(Field::Child)) known.push_back(name);
    for (auto& name : kPlaceValues) known.push_back(name.name);
    wrong(fmt::format("no field '{}' in {}{}", value.name, part.Types(), Suggest(value.name, known)));
  }
}

static void AddNamesBelow(const Object& o, std::vector<std::string>& names) {
  for (auto& child : o.Children()) names.push_back(child->name), AddNamesBelow(*child, names);
}
std::string SuggestChild(const Object& o, const std::string& name) {
  std::vector<std::string> names;
  AddNamesBelow(o, names);
  return Suggest(name, names);
}

void Builder::BindChildren(Part& part) {
  for (auto& list : part.fields)
    for (auto& field : list.all)
      if (field.kind == Field::Child) BindChild(part, field);
}

// A field without a path takes the nearest child that bears its name.
void Builder::BindChild(Part& part, Field& field) {
  const auto given = std::find_if(part.paths.begin(), part.paths.end(), [&](auto& p) { return p.first == &field; });
  const bool named = given != part.paths.end();
  std::string path(field.name);
  if (named)
    path = given->second->text;
  else
    path[0] = char(std::toupper(path[0]));
  const Where& where = named ? given->second->where : part.from->where;
  const auto wrong = [&](const std::string& text) {
    Report(where, part.object->Path(), fmt::format("field '{}' {}", field.name, text));
  };
  bool twice = false;
  const_cast<Blueprint*>(part.from)->Find(path, &twice);
  Object* child = FindTarget(*part.object, path);
  if (!child) {
    if (!field.optional || named) wrong(fmt::format("finds no child '{}'{}", path, SuggestChild(*part.object, path)));
  } else if (twice) {
    wrong(fmt::format("could mean two children called '{}': give a path", path));
  } else if (field.many) {
    for (auto& item : child->Children())
      if (!field.bind(field.at, *item))
        wrong(fmt::format("wants {}s, but '{}' is none", TypeName(*field.type), item->name));
  } else if (!field.bind(field.at, *child)) {
    wrong(fmt::format("wants a {}, but '{}' has none", TypeName(*field.type), path));
  }
}

void Builder::BuildMachine(Part& part) {
  const auto signals = part.Known(Field::Signal);
  const auto wrong = [&](const std::string& text) { Report(part.from->where, part.object->Path(), text); };
  if (!part.from->animation || part.from->animation->states.empty()) {
    if (part.from->animation) wrong("clips without states");
    for (auto& name : signals) wrong(fmt::format("no state hears the trigger '{}'", name));
    for (auto& list : part.fields)
      for (auto& field : list.all)
        if (field.ends) wrong(fmt::format("no animation ever calls {}", field.name));
    return;
  }
  auto* machine = part.object->Get<Machine>();
  if (!machine) machine = &part.object->Add<Machine>();
  machine->Bind(part.from->animation);
  for (auto& list : part.fields)
    for (auto& field : list.all) {
      if (field.kind != Field::Signal) continue;
      auto& trigger = *static_cast<Trigger*>(field.at);
      trigger.machine = machine;
      if (trigger.name.empty()) trigger.name = field.name;
      if (!machine->Find(trigger.name)) wrong(fmt::format("no state hears the trigger '{}'", trigger.name));
    }
  if (Findings::Collecting()) CheckMachine(*part.object, *part.from);
}

std::unique_ptr<Object> Build(const std::string& view) { return Builder().Run(Load(view)); }
std::unique_ptr<Object> BuildScene(const std::string& view) {
  const Blueprint& blueprint = Load(view);
  if (blueprint.scene) return Builder().Run(blueprint);
  auto scene = std::make_unique<Object>(blueprint.name);
  scene->AddChild(Builder().Run(blueprint));
  return scene;
}
Object& Make(const std::string& view, Object& parent) { return parent.AddChild(Build(view)); }
Object& Open(const std::string& view) { return TheWorld().Add(Build(view)); }
}
