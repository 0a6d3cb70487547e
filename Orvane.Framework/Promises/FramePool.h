#pragma once

#include <cstddef>

// The memory of coroutines and promises. The memory of a coroutine that has ended is kept for the next one of about the
// same size, which is much faster than asking the system for it. Each thread keeps its own.
namespace Framework::Promises {

void* AllocateFrame(std::size_t size);
void FreeFrame(void* frame, std::size_t size) noexcept;  // with the size that AllocateFrame got

struct Pooled {
  static void* operator new(std::size_t size) { return AllocateFrame(size); }
  static void operator delete(void* frame, std::size_t size) noexcept { FreeFrame(frame, size); }
};

}  // namespace Framework::Promises
