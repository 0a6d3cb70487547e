#pragma once

#include <cstddef>
#include <new>

#include "Orvane.Framework/Memory/Pooling.h"

namespace Framework {

// Memory for the small objects that a configuration consists of: made in one go, many, and all of them long-lived. They
// lie next to each other in blocks, and a block goes when the last of its objects has gone. An object may be freed on
// another thread than it was made on.
void* AllocateNode(std::size_t size);
void FreeNode(void* node) noexcept;

// Makes std::allocate_shared use it.
template <class T>
struct NodeAllocator {
  using value_type = T;

  NodeAllocator() = default;
  template <class U>
  NodeAllocator(const NodeAllocator<U>&) {}

  T* allocate(std::size_t count) {
    static_assert(alignof(T) <= 8 && sizeof(T) <= 16 * 1024);
    const std::size_t size = count * sizeof(T);
    return static_cast<T*>(Pooling ? AllocateNode(size) : ::operator new(size));
  }
  void deallocate(T* node, std::size_t) noexcept { Pooling ? FreeNode(node) : ::operator delete(node); }
  bool operator==(const NodeAllocator&) const = default;
};

}  // namespace Framework
