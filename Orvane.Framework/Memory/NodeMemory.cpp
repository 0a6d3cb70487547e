#include "Orvane.Framework/Memory/NodeMemory.h"

#include <sanitizer/asan_interface.h>
#include <sys/mman.h>

#include <atomic>
#include <cstdint>
#include <new>

namespace Framework {
namespace {

// A block is as large as a huge page of the system. It lies at a multiple of its size, so that the address of an object
// tells to which block the object belongs.
constexpr std::size_t BlockSize = 2 * 1024 * 1024;

// Each block counts its objects, and is freed when none is left. Changing the count is slow, because other threads may
// free objects at the same time. So a thread that fills a block doesn't do it for each new object. The count begins
// with this large number instead, which is replaced by the number of new objects once the block is full.
constexpr std::int64_t WhileFilling = std::int64_t{1} << 40;

struct Block {
  std::atomic<std::int64_t> Count = WhileFilling;
};

// Lowers the block's count, and frees the block if the count is 0 then.
void Subtract(Block* block, std::int64_t amount) {
  const std::int64_t before = block->Count.fetch_sub(amount, std::memory_order_acq_rel);
  if (before == amount) ::operator delete(block, std::align_val_t(BlockSize));
}

// The block that a thread is filling, and where in it the next object goes.
struct Cursor {
  Block* Filled;  // null before the thread's first object
  std::byte* Next;
  std::size_t BytesLeft;
  std::int64_t Made;  // how many objects the thread has put into the block
};
constinit thread_local Cursor cursor{};

// Ends the filling of the thread's current block, so that the block is freed with the last of its objects.
void FinishBlock() {
  if (cursor.Filled) Subtract(cursor.Filled, WhileFilling - cursor.Made);
  cursor = {};
}

// Takes memory for a new block, in which the thread will put its next objects.
void BeginBlock() {
  // Finishes the last block when the thread ends. The cursor itself has no destructor, because that would make every
  // access to it slower.
  struct Finisher {
    ~Finisher() { FinishBlock(); }
  };
  thread_local const Finisher finisher;

  void* const memory = ::operator new(BlockSize, std::align_val_t(BlockSize));
  // A thread that has filled one block will probably fill this one too. So the system can provide all of it at once,
  // instead of 512 single pages. A first block may stay nearly empty.
  const bool isFirst = !cursor.Filled;
  if (!isFirst) madvise(memory, BlockSize, MADV_HUGEPAGE);

  FinishBlock();
  auto* const block = new (memory) Block;
  cursor = {.Filled = block,
            .Next = reinterpret_cast<std::byte*>(block + 1),
            .BytesLeft = BlockSize - sizeof(Block),
            .Made = 0};
}

}  // namespace

// Returns memory for an object, which lies right behind the one that the thread made before.
void* AllocateNode(std::size_t size) {
  const std::size_t rounded = (size + 7) & ~std::size_t{7};  // up to a multiple of 8, as objects need it
  if (rounded > cursor.BytesLeft) BeginBlock();
  void* const node = cursor.Next;
  cursor.Next += rounded;
  cursor.BytesLeft -= rounded;
  ++cursor.Made;
  return node;
}

void FreeNode(void* node, [[maybe_unused]] std::size_t size) noexcept {
  ASAN_POISON_MEMORY_REGION(node, size);  // lets AddressSanitizer find code that still uses the object
  const std::uintptr_t block = reinterpret_cast<std::uintptr_t>(node) & ~(BlockSize - 1);
  Subtract(reinterpret_cast<Block*>(block), 1);
}

}  // namespace Framework
