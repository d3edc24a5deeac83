#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/object.hpp"

namespace engine {
class Window;

// Plays the real screens as a finger would: only what can be seen and reached can be pressed. Every call lets time
// pass; one that can't be done throws and tells why, a wait in vain with all waits and all that could be pressed.
//   robot.WaitFor("ConfirmDialog/Yes"); robot.Press("ConfirmDialog/Yes"); robot.WaitUntil([&] { return done; });
class Robot {
 public:
  explicit Robot(double frame = 1 / 60.);
  ~Robot();

  // Paths name an object and any of its parents: "Yes", "ConfirmDialog/Yes". Null: nothing of that name is shown.
  Object* Find(const std::string& path) const;
  bool CanReach(const std::string& path) const;
  Object* FirstToReach(const std::vector<std::string>& paths) const;  // in their order, by one look at the screen
  std::vector<Object*> Reachable() const;                             // everything that a pointer could press now

  void Press(const std::string& path);
  void Press(Object& object);
  void PressAt(Vec point);
  void Drag(Object& object, Vec to, double seconds = .2);
  void DragFrom(Vec from, Vec to, double seconds = .2);
  void Type(const std::string& text);
  void Back();

  void Wait(double seconds);
  void WaitUntil(const std::function<bool()>& condition, double seconds = 60);
  void WaitFor(const std::string& path, double seconds = 60);  // until it can be pressed
  void WaitGone(const std::string& path, double seconds = 60);
  void Picture(const std::string& file, int width = 1920, int height = 1080);

 private:
  Vec PointOn(Object& object) const;
  void Step();
  double frame;
  std::unique_ptr<Window> window;
};
}
