#pragma once
#include <array>

#include "base/event.hpp"
#include "engine/fields.hpp"
#include "engine/object.hpp"

namespace engine {
class Painter;

class Canvas;

// What is seen. Sizes are in units: at least 1600 x 1080 fit on every screen, long phones are wider, tablets higher.
class Screen {
 public:
  Vec Size() const { return size; }
  float Zoom() const { return zoom; }                          // pixels a unit
  const std::array<float, 4>& Inset() const { return inset; }  // taken by notches: left, top, right, bottom
  void Resize(int width, int height, std::array<float, 4> insetPixels = {});  // in pixels
  Event<> resized;

  void Layout();  // every frame, before it is drawn
  void Draw(Painter& painter);
  Object* Under(Vec point, bool soon = false) const;  // the topmost solid object; soon: what just fades in counts
  std::vector<Object*> FrontToBack() const;           // all that is shown, what was drawn last first

 private:
  std::vector<Canvas*> Layers() const;
  Vec size{1920, 1080};
  float zoom = 1;
  std::array<float, 4> inset{};
};
Screen& TheScreen();

// Final places of all that stands in `group`, without waiting for the frame's end.
void LayoutNow(Object& group);

// Shows what lies below it; nothing is seen without one. Canvases are drawn by layer, then order, then age; one inside
// another is drawn in its place, unless it `overrides`.
class Canvas : public Component {
 public:
  int layer = 0, order = 0;
  bool overrides = false;
  double openedAt = 0;  // in real time
  FIELDS(Component, layer, order, overrides)

 private:
  friend class Screen;
  void Created() override;
  void Enabled() override;
  void Disabled() override;
  long age = 0;
};

// Fades and blocks a subtree: `alpha` of its object fades it, these tell what a pointer finds there.
class Group : public Component {
 public:
  bool interactable = true;  // no: buttons are grey and answer nothing
  bool blocks = true;        // no: the pointer passes through
  bool apart = false;        // groups further up don't count
  bool closing = false;      // answers nothing any more, but keeps its looks
  FIELDS(Component, interactable, blocks, apart)
};
bool Interactable(const Object& object);
bool IsClosing(const Object& object);
bool HasJustOpened(const Object& object);  // above others, so that nobody can have meant it yet
}
