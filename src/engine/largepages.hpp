#pragma once
#include <sys/mman.h>

#include <cstdlib>
#include <new>

#include "base/namespace.hpp"

namespace engine {
// Memory for pictures. Large ones stand on large pages, since getting thousands of small ones takes longer than
// painting them; nothing is cleared that is written anyway.
template <class T>
struct LargePages {
  using value_type = T;
  LargePages() = default;
  template <class U>
  LargePages(const LargePages<U>&) {}
  bool operator==(const LargePages&) const { return true; }

  T* allocate(size_t count) {
    constexpr size_t kPage = 2 << 20;
    const size_t bytes = count * sizeof(T), whole = (bytes + kPage - 1) / kPage * kPage;
    const size_t large = (bytes + kPage / 4) / kPage * kPage;  // one that would stay half empty costs too much
    void* memory = large ? std::aligned_alloc(kPage, whole) : std::malloc(bytes);
    if (!memory) throw std::bad_alloc();
    if (large) madvise(memory, large, MADV_HUGEPAGE);
    return static_cast<T*>(memory);
  }
  void deallocate(T* memory, size_t) { std::free(memory); }
  template <class U>
  void construct(U* at) {
    ::new (static_cast<void*>(at)) U;
  }
  template <class U, class... A>
  void construct(U* at, A&&... arguments) {
    ::new (static_cast<void*>(at)) U(std::forward<A>(arguments)...);
  }
};
}
