/*
 * Runs the life of a tree of objects and their components. Whatever may change if an object is
 * live (its active flag, a new parent, being added) goes through Refresh, which walks the subtree
 * only when the answer differs from inLive. Coming alive runs Create and then Enable; going out
 * runs Disable. Destroying marks things dead and puts them on the world's lists at once, while the
 * Destroyed methods are called separately, by EndLife.
 */
#include "engine/object.hpp"

#include "base/log.hpp"
#include "engine/world.hpp"

namespace engine {
// An exception from a component's method is logged and ends here, so the walk goes on with the
// next component.
template <class F>
static void Call(const Component& component, const char* what, F method) {
  try {
    method();
  } catch (const std::exception& error) {
    LogError("{} in {}: {}", what, component.OwnerName(), error.what());
  } catch (...) {
    LogError("{} in {}: unknown error", what, component.OwnerName());
  }
}

Component::~Component() { StopEverything(); }
std::string Component::OwnerName() const { return object ? object->Path() : std::string(); }

// A component that has none of these is asked once and then left alone.
void Component::FixedStep() { wants &= uint8_t(~1), TheWorld().untidy = true; }
void Component::Frame() { wants &= uint8_t(~2), TheWorld().untidy = true; }
void Component::LateFrame() { wants &= uint8_t(~4), TheWorld().untidy = true; }

void Component::SetEnabled(bool on) {
  if (std::exchange(enabled, on) == on || !object || !object->inLive) return;
  if (on) return object->Enable();
  if (std::exchange(live, false)) Call(*this, "Disabled", [&] { Disabled(); });
  TheWorld().untidy = true;
}

void Component::DestroyComponent() {
  if (!Alive()) return;
  // End comes first, so a second call stops at Alive(); the component stays in its object's list
  // here.
  End();
  StopEverything();
  TheWorld().doomedComponents.push_back(this);
}

Object::~Object() = default;

Component& Object::Attach(std::unique_ptr<Component> component) {
  Component& added = *components.emplace_back(std::move(component));
  added.object = this;
  if (inLive) Enable();
  return added;
}

Object& Object::AddChild(std::string childName) { return AddChild(std::make_unique<Object>(std::move(childName))); }
Object& Object::AddChild(std::unique_ptr<Object> tree) {
  Object& child = *children.emplace_back(std::move(tree));
  child.parent = this;
  child.Refresh(inLive);
  return child;
}

bool Object::IsWithin(const Object& outer) const {
  const Object* o = this;
  while (o && o != &outer) o = o->parent;
  return o;
}
void Object::SetParent(Object& to) {
  if (parent == &to || !parent) return;
  if (to.IsWithin(*this)) throw std::logic_error("an object can't stand below itself");
  auto& from = parent->children;
  auto at = from.begin() + std::ptrdiff_t(Index());
  // Moved out first: erasing the full pointer would delete this object.
  auto self = std::move(*at);
  from.erase(at);
  to.children.push_back(std::move(self));
  parent = &to;
  // The slot came from a group in the old parent.
  slot.reset();
  Refresh(to.inLive);
}

size_t Object::Index() const {
  if (!parent) return 0;
  auto& all = parent->children;
  return size_t(std::find_if(all.begin(), all.end(), [&](auto& child) { return child.get() == this; }) - all.begin());
}
void Object::MoveTo(size_t index) {
  if (!parent) return;
  auto& all = parent->children;
  // The siblings in between move by one: from 1 to 3 turns A B C D into A C D B.
  const size_t from = Index(), to = std::min(index, all.size() - 1);
  const auto begin = all.begin();
  if (from < to)
    std::rotate(begin + std::ptrdiff_t(from), begin + std::ptrdiff_t(from) + 1, begin + std::ptrdiff_t(to) + 1);
  else
    std::rotate(begin + std::ptrdiff_t(to), begin + std::ptrdiff_t(from), begin + std::ptrdiff_t(from) + 1);
}

void Object::SetActive(bool on) {
  if (std::exchange(active, on) == on) return;
  Refresh(parent ? parent->inLive : isRoot);
}

void Object::Refresh(bool parentLive) {
  const bool now = parentLive && active && Alive();
  if (now == inLive) return;
  if (now)
    Create(), Enable();
  else
    Disable();
}

// Lists may grow while methods run, so all walks go by index.
void Object::Create() {
  // Set before the walk, so a child added by a Created method comes alive at once. Children get
  // Created before their parent's own components.
  inLive = true;
  for (size_t i = 0; i < children.size(); ++i)
    if (children[i]->active && children[i]->Alive()) children[i]->Create();
  for (size_t i = 0; i < components.size(); ++i)
    if (Component& c = *components[i]; !std::exchange(c.created, true)) Call(c, "Created", [&] { c.Created(); });
}
// Parents come before children here, unlike in Create. A method that is called may switch the
// object off, so inLive is asked again before each step.
void Object::Enable() {
  for (size_t i = 0; i < components.size() && inLive; ++i) {
    Component& c = *components[i];
    if (!c.Alive()) continue;
    if (!std::exchange(c.created, true)) Call(c, "Created", [&] { c.Created(); });
    // The flag live is set only after the other two tests, so a component left out now can still
    // be enabled later.
    if (!c.enabled || !inLive || std::exchange(c.live, true)) continue;
    TheWorld().Enlist(c);
    Call(c, "Enabled", [&] { c.Enabled(); });
  }
  for (size_t i = 0; i < children.size() && inLive; ++i) {
    Object& child = *children[i];
    if (child.active && child.Alive() && !child.inLive) child.Create();
    if (child.inLive) child.Enable();
  }
}
void Object::Disable() {
  if (!inLive) return;
  // The reverse of Enable: last child first, then the components from the last. A Disabled method
  // may shorten the list, hence the second check.
  for (size_t i = children.size(); i-- > 0;)
    if (i < children.size()) children[i]->Disable();
  inLive = false;
  TheWorld().untidy = true;
  for (size_t i = components.size(); i-- > 0;) {
    Component& c = *components[i];
    c.StopAllRoutines();
    if (std::exchange(c.live, false)) Call(c, "Disabled", [&] { c.Disabled(); });
  }
}

void Object::Destroy() {
  if (!Alive()) return;
  MarkDead();
  TheWorld().doomed.push_back(this);
}
void Object::MarkDead() {
  End();
  for (auto& child : children) child->MarkDead();
  for (auto& component : components) {
    component->End();
    component->StopEverything();
  }
}
// Destroyed runs once, and only for a component that had its Created.
void Object::EndLife() {
  for (size_t i = children.size(); i-- > 0;) children[i]->EndLife();
  for (size_t i = components.size(); i-- > 0;)
    if (Component& c = *components[i]; std::exchange(c.created, false)) Call(c, "Destroyed", [&] { c.Destroyed(); });
}

// Searches level by level, so a near match wins over a deep one. With "A/B" the first A found
// decides: without a B below it the answer is null, even if another A has one.
Object* Object::Find(std::string_view path) const {
  const auto cut = path.find('/');
  const auto head = path.substr(0, cut);
  std::vector<const Object*> level{this}, next;
  for (; !level.empty(); level.swap(next), next.clear())
    for (auto* o : level)
      for (auto& child : o->children) {
        if (!child->Alive()) continue;
        if (child->name == head) return cut == path.npos ? child.get() : child->Find(path.substr(cut + 1));
        next.push_back(child.get());
      }
  return nullptr;
}
// The root's name is left out except for the root itself: B in A in the root gives "A/B".
std::string Object::Path() const { return parent && parent->parent ? parent->Path() + "/" + name : name; }
}
