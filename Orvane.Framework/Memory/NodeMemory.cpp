#include "Orvane.Framework/Memory/NodeMemory.h"

#include <atomic>
#include <cstdint>

namespace Framework {
namespace {

constexpr std::size_t BlockSize = 256 * 1024;
constexpr std::size_t Alignment = 8;
// Counts for the thread that still fills the block.
constexpr std::int64_t Filling = std::int64_t{1} << 40;

// Aligned to its size, so that a node's address gives its block.
struct alignas(64) Block {
  std::atomic<std::int64_t> Nodes = Filling;
};

void Drop(Block* block, std::int64_t nodes) {
  if (block->Nodes.fetch_sub(nodes, std::memory_order_acq_rel) == nodes) {
    block->~Block();
    ::operator delete(block, std::align_val_t(BlockSize));
  }
}

struct Cursor {
  ~Cursor() { Close(); }

  void Close() {
    if (Current) Drop(Current, Filling - Made);
    Current = nullptr;
  }
  void Open() {
    Close();
    Current = new (::operator new(BlockSize, std::align_val_t(BlockSize))) Block;
    Next = reinterpret_cast<std::byte*>(Current + 1);
    Left = BlockSize - sizeof(Block);
    Made = 0;
  }

  std::byte* Next = nullptr;
  std::size_t Left = 0;
  std::int64_t Made = 0;
  Block* Current = nullptr;
};

thread_local Cursor cursor;

}  // namespace

void* AllocateNode(std::size_t size) {
  size = (size + Alignment - 1) & ~(Alignment - 1);
  if (size > cursor.Left) cursor.Open();
  void* node = cursor.Next;
  cursor.Next += size;
  cursor.Left -= size;
  ++cursor.Made;
  return node;
}

void FreeNode(void* node) noexcept {
  Drop(reinterpret_cast<Block*>(reinterpret_cast<std::uintptr_t>(node) & ~(BlockSize - 1)), 1);
}

}  // namespace Framework
