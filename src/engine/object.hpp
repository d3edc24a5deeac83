#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/component.hpp"
#include "engine/place.hpp"

namespace engine {
// A thing in a scene: a name, a place, components and ordered children; the last child is drawn on top.
class Object : public Living {
 public:
  explicit Object(std::string name) : name(std::move(name)) {}
  ~Object();

  std::string name;
  Place place;
  // All about the pivot, in degrees: turn clockwise; yaw about the vertical axis, which narrows and never mirrors.
  float alpha = 1, scale = 1, turn = 0, yaw = 0;
  Vec shift;                // on top of its place, for clips
  std::optional<Box> slot;  // given by a group in its parent, in place of its place

  // Where it stands now, with all its parents; in units of the screen, which begin at its top left corner.
  Box Rect() const;  // in its parent, before scale and turns
  Vec Size() const;
  void SetSize(Vec size);  // whatever its anchors are
  Transform ToScreen() const;
  Vec ToLocal(Vec onScreen) const { return ToScreen().Inverse()(onScreen); }
  Vec Position() const;  // of the pivot, on the screen
  void SetPosition(Vec onScreen);
  Box Bounds() const;  // the upright box around its corners, on the screen

  Object* Parent() const { return parent; }
  bool IsWithin(const Object& outer) const;  // or that object itself
  const std::vector<std::unique_ptr<Object>>& Children() const { return children; }
  const std::vector<std::unique_ptr<Component>>& Components() const { return components; }
  Object& AddChild(std::string name);              // alive at once
  Object& AddChild(std::unique_ptr<Object> tree);  // built without life; it comes alive here
  void SetParent(Object& to);                      // becomes its last child, with the same place there
  size_t Index() const;                            // among its siblings
  void MoveTo(size_t index);

  bool ActiveSelf() const { return active; }
  bool Active() const { return inLive; }  // with all its parents, in the world
  void SetActive(bool on);
  void Destroy();  // absent at once, gone at the end of the frame

  template <class T, class... A>
  T& Add(A&&... arguments) {
    return static_cast<T&>(Attach(std::make_unique<T>(std::forward<A>(arguments)...)));
  }
  Component& Attach(std::unique_ptr<Component> component);

  // Searches skip what is being destroyed; null when there is nothing.
  template <class T>
  T* Get() const {
    for (auto& component : components)
      if (auto* found = dynamic_cast<T*>(component.get()); found && component->Alive()) return found;
    return nullptr;
  }
  template <class T>
  T* GetInParents() const {  // itself first
    for (const Object* o = this; o; o = o->parent)
      if (auto* found = o->Get<T>()) return found;
    return nullptr;
  }
  template <class T>
  T* GetInChildren(bool inactiveToo = false) const {  // itself first, depth first
    if (!Alive() || !(active || inactiveToo)) return nullptr;
    if (auto* found = Get<T>()) return found;
    for (auto& child : children)
      if (auto* found = child->GetInChildren<T>(inactiveToo)) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAllInChildren(bool inactiveToo = false) const {
    std::vector<T*> all;
    Collect(all, inactiveToo);
    return all;
  }
  Object* Find(std::string_view path) const;  // the nearest below of that name, then on down the path "A/B"
  std::string Path() const;

 private:
  friend class Component;
  friend class World;
  template <class T>
  void Collect(std::vector<T*>& all, bool inactiveToo) const {
    if (!Alive() || !(active || inactiveToo)) return;
    for (auto& component : components)
      if (auto* found = dynamic_cast<T*>(component.get()); found && component->Alive()) all.push_back(found);
    for (auto& child : children) child->Collect(all, inactiveToo);
  }
  void Refresh(bool parentLive);  // life follows activity
  void Create();
  void Enable();
  void Disable();
  void MarkDead();
  void EndLife();

  Object* parent = nullptr;
  std::vector<std::unique_ptr<Component>> components;
  std::vector<std::unique_ptr<Object>> children;
  bool active = true, inLive = false, isRoot = false;
};
}
