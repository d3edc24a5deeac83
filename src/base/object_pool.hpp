#pragma once
#include <stdexcept>
#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

#include "base/namespace.hpp"

namespace base {
// Keeps objects of a type that come and go at a high rate for their next use. Each thread has pools of its own.
class ObjectPool {
 public:
  struct Counters {
    int allocations = 0, releases = 0, reuses = 0;
  };

  // Registering a type again forgets its objects and counters.
  template <class T>
  static void RegisterPool(T* (*allocator)(), void (*cleanup)(T&)) {
    PoolDefinition<T>& pool = definition<T>;
    pool.Empty();
    if (!pool.Allocator) List(typeid(T), pool.counters);
    pool.Allocator = allocator, pool.Cleanup = cleanup, pool.counters = {};
  }
  template <class T>
  static T* GetPooledObject() {
    PoolDefinition<T>& pool = Registered<T>();
    if (pool.pooledObjects.empty()) return ++pool.counters.allocations, pool.Allocator();
    ++pool.counters.reuses;
    T* object = pool.pooledObjects.back();
    pool.pooledObjects.pop_back();
    return object;
  }
  template <class T>
  static void ReleasePooledObject(T* object) {
    if (ended<T>) return delete object;
    PoolDefinition<T>& pool = Registered<T>();
    pool.Cleanup(*object);
    ++pool.counters.releases;
    pool.pooledObjects.push_back(object);
  }
  template <class T>
  static Counters CountersOf() {
    return Registered<T>().counters;
  }
  static void DumpPoolStats();

 private:
  template <class T>
  struct PoolDefinition {
    ~PoolDefinition() { Empty(), ended<T> = true; }
    void Empty() {
      for (T* object : std::exchange(pooledObjects, {})) delete object;
    }
    T* (*Allocator)() = nullptr;
    void (*Cleanup)(T&) = nullptr;
    std::vector<T*> pooledObjects;
    Counters counters;
  };
  template <class T>
  static inline thread_local PoolDefinition<T> definition;
  // Objects may outlive the thread's pools when it ends.
  template <class T>
  static inline constinit thread_local bool ended = false;

  template <class T>
  static PoolDefinition<T>& Registered() {
    PoolDefinition<T>& pool = definition<T>;
    if (!pool.Allocator) [[unlikely]]
      Unregistered(typeid(T));
    return pool;
  }
  static void List(const std::type_info& type, const Counters& counters);
  [[noreturn]] static void Unregistered(const std::type_info& type);
};
}
