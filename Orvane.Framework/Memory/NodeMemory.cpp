#include "Orvane.Framework/Memory/NodeMemory.h"

#include <sanitizer/asan_interface.h>
#include <sys/mman.h>

#include <atomic>
#include <cstdint>
#include <new>

namespace Framework {
namespace {

// Objects are put into blocks of this size, which the system can provide in one piece. A block begins at an address
// that is a multiple of this size. So the address of an object tells in which block the object lies.
constexpr std::size_t BlockSize = 2 * 1024 * 1024;

// A block is freed when the count of its objects reaches 0. Counting each new object would be slow, because several
// threads can change the count at the same time. So the count begins with this large number, and can't reach 0 while a
// thread fills the block. When the block is full, FinishBlock replaces the number by how many objects were made.
constexpr std::int64_t WhileFilling = std::int64_t{1} << 40;

struct Block {
  std::atomic<std::int64_t> Count = WhileFilling;
};

void Subtract(Block* block, std::int64_t amount) {
  const std::int64_t before = block->Count.fetch_sub(amount, std::memory_order_acq_rel);
  if (before == amount) ::operator delete(block, std::align_val_t(BlockSize));  // no object is left
}

// The block that a thread is filling.
struct Cursor {
  Block* Current;  // null before the thread's first object
  std::byte* Next;
  std::size_t BytesLeft;
  std::int64_t ObjectCount;  // how many objects the thread has put into the block
};
constinit thread_local Cursor cursor{};

// The thread puts no more objects into its block. From now on, the block is freed with its last object.
void FinishBlock() {
  if (cursor.Current) Subtract(cursor.Current, WhileFilling - cursor.ObjectCount);
  cursor = {};
}

void BeginBlock() {
  // Calls FinishBlock when the thread ends. A destructor of `cursor` could do this too, but would make every access to
  // `cursor` slower.
  struct Finisher {
    ~Finisher() { FinishBlock(); }
  };
  thread_local const Finisher finisher;

  void* const memory = ::operator new(BlockSize, std::align_val_t(BlockSize));
  // MADV_HUGEPAGE asks the system to provide the whole block at once, which is faster than 512 small pieces. A thread's
  // first block may stay nearly empty, so this is done only for the next ones.
  const bool isFirst = !cursor.Current;
  if (!isFirst) madvise(memory, BlockSize, MADV_HUGEPAGE);

  FinishBlock();  // the block that the thread has filled until now
  auto* const block = new (memory) Block;
  cursor = {.Current = block,
            .Next = reinterpret_cast<std::byte*>(block + 1),
            .BytesLeft = BlockSize - sizeof(Block),
            .ObjectCount = 0};
}

}  // namespace

// Takes the next bytes of a large block. The block is freed as a whole, when all objects in it were freed.
void* AllocateNode(std::size_t size) {
  const std::size_t rounded = (size + 7) & ~std::size_t{7};  // up to a multiple of 8, as objects need it
  if (rounded > cursor.BytesLeft) BeginBlock();
  void* const node = cursor.Next;
  cursor.Next += rounded;
  cursor.BytesLeft -= rounded;
  ++cursor.ObjectCount;
  return node;
}

void FreeNode(void* node, [[maybe_unused]] std::size_t size) noexcept {
  ASAN_POISON_MEMORY_REGION(node, size);  // lets AddressSanitizer find code that still uses the object
  const std::uintptr_t block = reinterpret_cast<std::uintptr_t>(node) & ~(BlockSize - 1);
  Subtract(reinterpret_cast<Block*>(block), 1);
}

}  // namespace Framework
