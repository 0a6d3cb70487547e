#include "Orvane.Framework/Promises/FramePool.h"

#include <new>
#include <utility>

namespace Framework::Promises {
namespace {

#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
constexpr bool Pooling = false;  // a reused block would hide a use after its end
#else
constexpr bool Pooling = true;
#endif

constexpr std::size_t Step = 64;
constexpr std::size_t Sizes = 16;

struct Block {
  Block* Next;
};

// Outlives the pool: frames may still be freed while the thread's other objects end.
thread_local bool PoolEnded = false;

struct Pool {
  Block* Idle[Sizes] = {};

  ~Pool() {
    PoolEnded = true;
    for (Block*& idle : Idle) {
      while (idle) ::operator delete(std::exchange(idle, idle->Next));
    }
  }
};

thread_local Pool ThreadPool;

std::size_t SizeClass(std::size_t size) {
  return (size - 1) / Step;
}

}  // namespace

void* AllocateFrame(std::size_t size) {
  const std::size_t sizeClass = SizeClass(size);
  if (!Pooling || sizeClass >= Sizes) return ::operator new(size);
  if (!PoolEnded) {
    if (Block*& idle = ThreadPool.Idle[sizeClass]) return std::exchange(idle, idle->Next);
  }
  return ::operator new((sizeClass + 1) * Step);
}

void FreeFrame(void* frame, std::size_t size) noexcept {
  const std::size_t sizeClass = SizeClass(size);
  if (!Pooling || sizeClass >= Sizes || PoolEnded) {
    ::operator delete(frame);
    return;
  }
  Block*& idle = ThreadPool.Idle[sizeClass];
  idle = new (frame) Block{idle};
}

}  // namespace Framework::Promises
