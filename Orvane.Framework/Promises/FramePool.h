#pragma once

#include <cstddef>

// Memory of coroutine frames and promise states: blocks go back to a list of their size, for each thread its own, so
// that an asynchronous call costs no trip to the allocator once a call like it has ended.
namespace Framework::Promises {

void* AllocateFrame(std::size_t size);
void FreeFrame(void* frame, std::size_t size) noexcept;

struct Pooled {
  static void* operator new(std::size_t size) { return AllocateFrame(size); }
  static void operator delete(void* frame, std::size_t size) noexcept { FreeFrame(frame, size); }
};

}  // namespace Framework::Promises
