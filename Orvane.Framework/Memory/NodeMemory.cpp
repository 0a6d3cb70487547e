#include "Orvane.Framework/Memory/NodeMemory.h"

#include <sanitizer/asan_interface.h>
#include <sys/mman.h>

#include <atomic>
#include <cstdint>
#include <new>

namespace Framework {
namespace {

constexpr std::size_t BlockSize = 2 * 1024 * 1024;  // a huge page
// What the thread that fills a block adds to its count, so that making a node touches no shared number.
constexpr std::int64_t Filling = std::int64_t{1} << 40;

// Lies at a multiple of its size, so that a node's address leads to its block.
struct Block {
  std::atomic<std::int64_t> Nodes = Filling;
};

void Leave(Block* block, std::int64_t nodes) {
  if (block->Nodes.fetch_sub(nodes, std::memory_order_acq_rel) == nodes) {
    ::operator delete(block, std::align_val_t(BlockSize));
  }
}

// Where a thread puts its next node.
struct Cursor {
  Block* Filled;
  std::byte* Next;
  std::size_t Left;
  std::int64_t Made;
};
constinit thread_local Cursor cursor{};

void Close() {
  if (cursor.Filled) Leave(cursor.Filled, Filling - cursor.Made);
  cursor = {};
}

void Open() {
  // Apart from the cursor, which is quicker to reach without anything to do at the thread's end.
  struct Closer {
    ~Closer() { Close(); }
  };
  thread_local const Closer closer;
  void* memory = ::operator new(BlockSize, std::align_val_t(BlockSize));
  // Who has filled one block gets the next in one piece, instead of waiting for each of its 512 pages.
  if (cursor.Filled) madvise(memory, BlockSize, MADV_HUGEPAGE);
  Close();
  auto* block = new (memory) Block;
  cursor = {block, reinterpret_cast<std::byte*>(block + 1), BlockSize - sizeof(Block), 0};
}

}  // namespace

void* AllocateNode(std::size_t size) {
  size = (size + 7) & ~std::size_t{7};
  if (size > cursor.Left) Open();
  void* node = cursor.Next;
  cursor.Next += size;
  cursor.Left -= size;
  ++cursor.Made;
  return node;
}

void FreeNode(void* node, [[maybe_unused]] std::size_t size) noexcept {
  ASAN_POISON_MEMORY_REGION(node, size);
  Leave(reinterpret_cast<Block*>(reinterpret_cast<std::uintptr_t>(node) & ~(BlockSize - 1)), 1);
}

}  // namespace Framework
