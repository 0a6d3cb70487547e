#pragma once

#include <malloc.h>

#include <atomic>
#include <cstddef>
#include <cstdlib>
#include <new>

#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>

namespace Engine {

inline std::size_t BytesInUse() {
  return __sanitizer_get_current_allocated_bytes();
}

}  // namespace Engine

#else

// What the program has made with new and not deleted yet, to the byte: the allocator's own figures count what each
// thread keeps for its next use. The blocks of a configuration's nodes are aligned, and not counted: threads keep these
// too. As this replaces the operators, only one file of a program can include it.
namespace Engine {

inline std::atomic<std::size_t> bytesInUse = 0;

inline std::size_t BytesInUse() {
  return bytesInUse;
}

}  // namespace Engine

void* operator new(std::size_t size) {
  void* memory = std::malloc(size);
  if (!memory) throw std::bad_alloc();
  Engine::bytesInUse.fetch_add(malloc_usable_size(memory), std::memory_order_relaxed);
  return memory;
}
void operator delete(void* memory) noexcept {
  Engine::bytesInUse.fetch_sub(malloc_usable_size(memory), std::memory_order_relaxed);
  std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
  operator delete(memory);
}

#endif
