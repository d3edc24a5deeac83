/*
 * Keeps a map from objects to the blueprints they came from, and uses it to put a file and line
 * before a finding. Nothing is noted until Keep has run, and a second Keep starts with an empty
 * map. LineOf climbs from the object to the nearest one marked as root and looks on the way for a
 * line in that root's file.
 */
#include "engine/origins.hpp"

namespace engine {
struct Origin {
  const Blueprint* from;
  bool isRoot;
};
static std::unique_ptr<std::map<const Object*, Origin>>& Known() {
  static std::unique_ptr<std::map<const Object*, Origin>> known;
  return known;
}
void Origins::Keep() { Known() = std::make_unique<std::map<const Object*, Origin>>(); }
void Origins::Note(const Object& made, const Blueprint& from, bool isRoot) {
  if (Known()) (*Known())[&made] = {&from, isRoot};
}

static const Origin* Find(const Object& object) {
  const auto known = Known() ? Known()->find(&object) : std::map<const Object*, Origin>::iterator();
  // Without a map the iterator is never compared.
  return Known() && known != Known()->end() ? &known->second : nullptr;
}

// In the view that was shown, not in what it includes.
static Where LineOf(const Object& object) {
  const Object* root = &object;
  while (root && !(Find(*root) && Find(*root)->isRoot)) root = root->Parent();
  if (!root) return {};
  const auto own = [&](const Where& where) { return where.file && *where.file == *Find(*root)->from->where.file; };
  for (const Object* o = &object; o != root; o = o->Parent()) {
    const auto* origin = Find(*o);
    if (!origin) continue;
    // From the back, so the last value written in the root's own file wins.
    for (size_t i = origin->from->values.size(); i-- > 0;)
      if (auto& value = origin->from->values[i]; own(value.where)) return value.where;
    if (own(origin->from->where)) return origin->from->where;
  }
  return Find(*root)->from->where;
}

std::string Origins::Finding(const Object& object, const std::string& what) {
  std::string path = object.name;
  for (const Object* o = object.Parent(); o && Find(*o); o = o->Parent()) path = o->name + "/" + path;
  const Where where = LineOf(object);
  return fmt::format("{}:{}: {}: {}", where.file ? *where.file : "", where.line, path, what);
}
}
