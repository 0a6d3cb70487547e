#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <optional>
#include <utility>

namespace Framework {

// A queue between two threads: one adds values, and the other takes them. Neither ever waits for the other.
template <class T>
class ConcurrentQueue {
 public:
  ConcurrentQueue() = default;
  ConcurrentQueue(const ConcurrentQueue&) = delete;
  ConcurrentQueue& operator=(const ConcurrentQueue&) = delete;
  ~ConcurrentQueue() {
    while (_first) {
      const Block* const first = _first;
      _first = first->Next;
      delete first;
    }
  }

  // Only the adding thread may call this.
  void Push(T value) {
    const bool hasRoom = _written < BlockSize;
    if (hasRoom) {
      _last->Items[_written].emplace(std::move(value));
      ++_written;
      _last->Written.store(_written, std::memory_order_release);  // only now does the other thread see the item
      return;
    }

    auto* const block = new Block;
    block->Items[0].emplace(std::move(value));
    block->Written = 1;
    _last->Next.store(block, std::memory_order_release);  // only now does the other thread see the block
    _last = block;
    _written = 1;
  }

  // Only the thread that takes values may call IsEmpty and TryPop.
  bool IsEmpty() {
    // Not all values that were found before have been taken. So there is no need to look for new ones, which would slow
    // down the thread that adds them.
    if (_read < _seen) return false;

    // Once all items of a block are taken, more can only come in the next block.
    const bool isBlockDone = _read == BlockSize;
    if (isBlockDone) {
      Block* const next = _first->Next.load(std::memory_order_acquire);
      if (!next) return true;
      delete _first;
      _first = next;
      _read = 0;
    }
    _seen = _first->Written.load(std::memory_order_acquire);
    return _read == _seen;
  }
  std::optional<T> TryPop() {
    if (IsEmpty()) return std::nullopt;
    std::optional<T>& item = _first->Items[_read];
    std::optional<T> value = std::move(item);
    item.reset();
    ++_read;
    return value;
  }

 private:
  static constexpr std::size_t BlockSize = 64;

  // The values lie in a chain of blocks. The adding thread appends a new block when the last one is full, and the
  // taking thread deletes the first one when it has taken everything from it.
  struct Block {
    std::array<std::optional<T>, BlockSize> Items;
    std::atomic<std::size_t> Written = 0;  // how many items the adding thread has finished
    std::atomic<Block*> Next = nullptr;
  };

  Block* _first = new Block;
  std::size_t _read = 0;              // how many items of the first block were taken
  std::size_t _seen = 0;              // how many items of the first block there are at least
  alignas(64) Block* _last = _first;  // only the adding thread uses this and what follows
  std::size_t _written = 0;           // how many items the last block has
};

}  // namespace Framework
