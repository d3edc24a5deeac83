#pragma once
#include <compare>
#include <cstddef>
#include <utility>

#include "base/namespace.hpp"
#include "base/pool.hpp"

namespace base {
// An object shared by counted pointers of one thread: cards, moves, boards. Cheaper than shared_ptr.
class Counted {
 public:
  Counted() = default;
  Counted(const Counted&) {}
  Counted& operator=(const Counted&) { return *this; }
  virtual ~Counted() = default;

  static void* operator new(size_t size) { return SmallBlocks::Take(size); }
  static void* operator new(size_t, void* place) { return place; }
  static void operator delete(void* object, size_t size) { SmallBlocks::Give(object, size); }

 protected:
  // Called when the last pointer goes; pooled types go back to their pool here.
  virtual void Unused() { delete this; }

 private:
  template <class T>
  friend class Ptr;
  int pointers = 0;
};

template <class T>
class Ptr {
 public:
  Ptr() = default;
  Ptr(std::nullptr_t) {}
  Ptr(T* object) : to(object) { Take(); }
  Ptr(const Ptr& other) : to(other.to) { Take(); }
  Ptr(Ptr&& other) noexcept : to(std::exchange(other.to, nullptr)) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ptr(const Ptr<U>& other) : to(other.get()) {
    Take();
  }
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ptr(Ptr<U>&& other) noexcept : to(std::exchange(other.to, nullptr)) {}
  Ptr& operator=(const Ptr& other) { return *this = Ptr(other); }
  Ptr& operator=(Ptr&& other) noexcept {
    Drop(std::exchange(to, std::exchange(other.to, nullptr)));
    return *this;
  }
  ~Ptr() { Drop(to); }

  T* get() const { return to; }
  T* operator->() const { return to; }
  T& operator*() const { return *to; }
  explicit operator bool() const { return to != nullptr; }
  bool operator==(const Ptr& other) const = default;
  friend void swap(Ptr& a, Ptr& b) noexcept { std::swap(a.to, b.to); }
  bool operator==(const T* other) const { return to == other; }

 private:
  template <class U>
  friend class Ptr;
  void Take() {
    if (to) ++static_cast<Counted*>(to)->pointers;
  }
  static void Drop(T* object) {
    if (object && --static_cast<Counted*>(object)->pointers == 0) static_cast<Counted*>(object)->Unused();
  }
  T* to = nullptr;
};

template <class T, class... A>
Ptr<T> New(A&&... arguments) {
  return Ptr<T>(new T(std::forward<A>(arguments)...));
}

template <class T, class U>
Ptr<T> Cast(const Ptr<U>& from) {
  return Ptr<T>(dynamic_cast<T*>(from.get()));
}
}
