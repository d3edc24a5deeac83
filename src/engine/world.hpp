#pragma once
#include <array>
#include <deque>

#include "base/event.hpp"
#include "engine/object.hpp"
#include "engine/time.hpp"

namespace engine {
// All scenes with their objects, and the frame that moves them.
class World {
 public:
  World();
  ~World();

  // One frame: posts, scenes, first frames, fixed steps, frames, routines, late frames, drawing, destruction.
  void Step(double seconds);

  // Scenes are made by name, from templates unless told otherwise. Loads finish in the order they were asked for, in a
  // later frame, and each scene has its first frame before the next one replaces it.
  using SceneMaker = std::function<std::unique_ptr<Object>(const std::string& name)>;
  SceneMaker makeScene;
  Task<> Load(std::string scene, bool keepOthers = false);
  Task<> Unload(std::string scene);
  const std::string& ActiveScene() const;  // the one loaded last
  const Object& SceneRoot() const { return *scenes.back().root; }
  bool IsLoaded(const std::string& scene) const;
  bool ChangesScene() const;  // the next frames bring one: they should come soon
  void Keep(Object& object);  // a root object that outlives scenes; it moves before the next one is loaded

  Object& Add(std::string name);  // a root object of the scene loaded last
  Object& Add(std::unique_ptr<Object> tree);
  std::vector<Object*> Roots() const;     // of the scene loaded last
  std::vector<Object*> AllRoots() const;  // kept ones and every scene's, oldest first
  template <class T>
  T* FindFirst(bool inactiveToo = false) const {
    for (auto* root : AllRoots())
      if (auto* found = root->GetInChildren<T>(inactiveToo)) return found;
    return nullptr;
  }
  Object* Find(std::string_view path) const;

  // Hooks of the engine's own parts: animation moves before late frames, drawing comes after them.
  Event<> animate, draw, frameEnded;
  Event<bool> paused;
  Event<> quitting;
  void SendPause(bool background);
  void SendQuit();
  bool InBackground() const { return background; }
  int frameRate = 60;   // what the window aims at
  bool isOver = false;  // the window closes
  bool rests = false;   // nothing moves: frames come late on purpose

 private:
  friend class Object;
  friend class Component;
  enum Kind { Fixed, Frames, Late };
  struct Scene {
    std::string name;
    std::unique_ptr<Object> root;
  };
  struct Request {
    std::string name;
    bool keepOthers;
    Completion<> done;
  };
  void Enlist(Component& component);
  void RunFirstFrames();
  void Run(Kind kind, void (Component::*method)());
  void Serve(Request request);
  void Tidy();
  void Bury();
  void Free(Object& object);
  void AddScene(std::string name, std::unique_ptr<Object> root);
  template <class F>
  void TellAll(F tell);

  std::vector<Scene> scenes;
  std::unique_ptr<Object> kept;
  std::vector<Ref<Object>> keeping;
  std::deque<Request> requests;
  std::array<std::vector<Component*>, 3> lists;
  std::vector<Component*> starting;
  std::vector<Object*> doomed;
  std::vector<Component*> doomedComponents;
  double fixedRest = 0;
  long lastArrival = -10;  // of a scene: its frame
  bool background = false, untidy = false;
};
World& TheWorld();
}
