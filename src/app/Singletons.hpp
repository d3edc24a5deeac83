#pragma once
#include "base/type_name.hpp"
#include "engine/world.hpp"

namespace cribbage {
struct SceneObjectCreator {
  template <class T>
  static T& AddComponentToNewSceneObject(const std::string& name = {}) {
    return engine::TheWorld().Add(name.empty() ? TypeName(typeid(T)) : name).template Add<T>();
  }
};

// A component of which there is one: the first stays and outlives scenes, a later one removes its own object.
template <class T>
class SingletonComponent : public engine::Component {
 public:
  static T& Instance() {
    if (!s_instance) s_instance = engine::TheWorld().FindFirst<T>();
    if (!s_instance) s_instance = SceneObjectCreator::AddComponentToNewSceneObject<T>();
    return *s_instance;
  }

 protected:
  virtual void AfterCreate() {}

 private:
  void Created() final {
    if (s_instance && s_instance.Get() != this) return Owner().Destroy();
    s_instance = static_cast<T*>(this);
    AfterCreate();
    engine::TheWorld().Keep(Owner());
  }
  static inline engine::Ref<T> s_instance;
};

// A plain object made on first use; it is never destroyed.
template <class T>
class SingleToneClass {
 public:
  static T& Instance() {
    static T& instance = *new T;
    return instance;
  }
};

// Where plain services run their routines.
class CoroutineHelper : public SingletonComponent<CoroutineHelper> {
 public:
  static void RunAfterDelay(double delay, std::function<void()> action);
};
}
