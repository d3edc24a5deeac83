#pragma once
#include <stdexcept>
#include <type_traits>
#include <utility>

#include "base/namespace.hpp"

namespace engine {
// Something that can end while others still point at it.
class Living {
 public:
  Living() = default;
  Living(const Living&) = delete;
  Living& operator=(const Living&) = delete;
  bool Alive() const { return !over; }

 protected:
  ~Living() {
    End();
    Let(flag);
  }
  void End() {
    over = true;
    if (flag) flag->alive = false;
  }

 private:
  template <class T>
  friend class Ref;
  struct Flag {
    int refs = 1;
    bool alive = true;
  };
  Flag* Hold() const {
    if (!flag) flag = new Flag{.alive = !over};
    ++flag->refs;
    return flag;
  }
  static void Let(Flag* f) {
    if (f && --f->refs == 0) delete f;
  }

  mutable Flag* flag = nullptr;
  bool over = false;
};

// Points at what you do not own; absent from the moment the other is destroyed.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : to(object), flag(object ? static_cast<const Living*>(object)->Hold() : nullptr) {}
  Ref(T& object) : Ref(&object) {}
  Ref(const Ref& other) : to(other.to), flag(other.flag) {
    if (flag) ++flag->refs;
  }
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}
  Ref& operator=(Ref other) {
    std::swap(to, other.to);
    std::swap(flag, other.flag);
    return *this;
  }
  ~Ref() { Living::Let(flag); }

  explicit operator bool() const { return flag && flag->alive; }
  T* Get() const { return flag && flag->alive ? to : nullptr; }
  T& operator*() const {
    if (!*this) throw std::runtime_error("used a Ref to something absent");
    return *to;
  }
  T* operator->() const { return &**this; }
  bool operator==(const Ref& other) const { return Get() == other.Get(); }

 private:
  T* to = nullptr;
  Living::Flag* flag = nullptr;
};
}
