#pragma once

#include <cstddef>

namespace Framework {

// Memory for the small objects of a configuration: very many, made in one go and gone in one go. They lie next to each
// other in blocks, which makes them fast to make, to read and to free; a block goes with the last of its objects. An
// object may be freed on another thread than it was made on.
void* AllocateNode(std::size_t size);
void FreeNode(void* node, std::size_t size) noexcept;

// For std::allocate_shared.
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
