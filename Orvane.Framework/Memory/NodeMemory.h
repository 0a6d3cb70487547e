#pragma once

#include <cstddef>

namespace Framework {

// Memory for the objects of the game's configuration. There are very many small ones, which are all made when the
// configuration is read, and destroyed together. So they are put next to each other into large blocks, which makes it
// faster to make, read and destroy them. The memory of a block is returned when its last object is freed.
//
// An object may be freed on a different thread from the one that made it.
void* AllocateNode(std::size_t size);
void FreeNode(void* node, std::size_t size) noexcept;

// Lets a std::shared_ptr keep its object in the memory of AllocateNode:
//
//   std::allocate_shared<T>(NodeAllocator<T>(), ...)
template <class T>
struct NodeAllocator {
  using value_type = T;

  NodeAllocator() = default;
  template <class U>
  NodeAllocator(const NodeAllocator<U>&) {}

  T* allocate(std::size_t) {
    static_assert(sizeof(T) <= 4096 && alignof(T) <= 8, "nodes are small");
    return static_cast<T*>(AllocateNode(sizeof(T)));
  }
  void deallocate(T* node, std::size_t) noexcept { FreeNode(node, sizeof(T)); }
  bool operator==(const NodeAllocator&) const = default;
};

}  // namespace Framework
