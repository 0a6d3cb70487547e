#include "Orvane.Framework/Promises/FramePool.h"

#include <new>
#include <utility>

namespace Framework::Promises {
namespace {

// The sanitizers report code that still uses freed memory. They couldn't if that memory were given to the next
// coroutine at once. So under a sanitizer, all memory is really freed.
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
constexpr bool Pooling = false;
#else
constexpr bool Pooling = true;
#endif

// The memory of coroutines that have ended is kept in blocks of 64, 128, 192... or 1024 bytes. Whatever is larger is
// freed at once.
constexpr std::size_t Step = 64;
constexpr std::size_t Sizes = 16;

// The unused blocks of the same size form a list.
struct Block {
  Block* Next;
};

// True once the thread's pool is destroyed. As the thread ends, other objects may still free their memory after that.
thread_local bool IsPoolDestroyed = false;

struct Pool {
  Block* Idle[Sizes] = {};  // the first unused block of each size

  ~Pool() {
    IsPoolDestroyed = true;
    for (Block* block : Idle) {
      while (block) ::operator delete(std::exchange(block, block->Next));
    }
  }
};

thread_local Pool PoolOfThisThread;

// Returns 0 for up to 64 bytes, 1 for up to 128 bytes, and so on.
std::size_t SizeClass(std::size_t size) {
  return (size - 1) / Step;
}

}  // namespace

// Uses the memory of an earlier coroutine of about the same size again, if there is any.
void* AllocateFrame(std::size_t size) {
  const std::size_t sizeClass = SizeClass(size);
  const bool isPooled = Pooling && sizeClass < Sizes;
  if (!isPooled) return ::operator new(size);

  if (!IsPoolDestroyed) {  // at its end, the thread destroys the pool, perhaps before its last coroutines
    Block*& idle = PoolOfThisThread.Idle[sizeClass];
    if (idle) return std::exchange(idle, idle->Next);
  }
  const std::size_t blockSize = (sizeClass + 1) * Step;  // rounded up, so that the next coroutine fits too
  return ::operator new(blockSize);
}

// `frame` is the memory of a coroutine that has ended. It is kept for the next coroutine on this thread.
void FreeFrame(void* frame, std::size_t size) noexcept {
  const std::size_t sizeClass = SizeClass(size);
  const bool isPooled = Pooling && sizeClass < Sizes;
  if (!isPooled || IsPoolDestroyed) {  // the pool is destroyed when the thread ends
    ::operator delete(frame);
    return;
  }
  // Puts the memory in front of the other unused blocks of this size, from which AllocateFrame takes the next one.
  Block*& idle = PoolOfThisThread.Idle[sizeClass];
  idle = new (frame) Block{idle};
}

}  // namespace Framework::Promises
