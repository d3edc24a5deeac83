#pragma once
#include <cstddef>
#include <new>
#include <vector>

namespace base {
// Memory of small objects that come and go by the thousand. What is given back stays with the thread.
class SmallBlocks {
 public:
  static void* Take(size_t size) {
    if (size > largest) return ::operator new(size);
    Block*& first = unused[Slot(size)];
    if (!first) return ::operator new(Slot(size) * step);
    Block* taken = first;
    first = taken->next;
    return taken;
  }
  static void Give(void* block, size_t size) {
    if (!block) return;
    if (size > largest) return ::operator delete(block);
    Block*& first = unused[Slot(size)];
    first = new (block) Block{first};
  }

 private:
  struct Block {
    Block* next;
  };
  static constexpr size_t step = 16;
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
  static constexpr size_t largest = 0;  // the sanitizer sees every object's end
#else
  static constexpr size_t largest = 512;
#endif
  static size_t Slot(size_t size) { return (size + step - 1) / step; }
  static inline constinit thread_local Block* unused[512 / step + 1] = {};
};

template <class T>
struct SmallAllocator {
  using value_type = T;
  SmallAllocator() = default;
  template <class U>
  SmallAllocator(const SmallAllocator<U>&) {}
  T* allocate(size_t n) { return static_cast<T*>(SmallBlocks::Take(n * sizeof(T))); }
  void deallocate(T* list, size_t n) { SmallBlocks::Give(list, n * sizeof(T)); }
  bool operator==(const SmallAllocator&) const { return true; }
};
// A vector for short lists that are made and dropped all the time.
template <class T>
using SmallList = std::vector<T, SmallAllocator<T>>;
}
