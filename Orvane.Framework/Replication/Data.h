#pragma once

#include <memory>
#include <utility>
#include <vector>

// The player's state, the messages and whatever else client and server keep in step are trees of nodes:
//
//   struct WeaponData : CompositeData {
//     LongData Cooldown{*this, "cooldown", 0, MaxLong};
//     DoubleData AttackMultiplier{*this, "attack_multiplier", 1.0};
//     ListData<ModuleData> Modules{*this, "modules", 8};
//   };
//
// Both sides build the same tree, so the binary forms carry values alone, in the order of the tree. Changing an order,
// a bound or a capacity changes the format.
namespace Framework {

class BinaryReadStream;
class BinaryWriteStream;
class IValue;

}  // namespace Framework

namespace Framework::Replication {

class CompositeData;
class DataObserver;

enum class BinaryForm {
  Image,  // everything
  Delta,  // what changed, with a mark before each child of a record
};

// A node. It belongs to one thread.
class IData {
 public:
  IData(const IData&) = delete;
  IData& operator=(const IData&) = delete;
  virtual ~IData() = default;

  // Appends the full image. A value outside its bounds, or more items than a capacity, throws an ArgumentError.
  virtual void WriteBinary(BinaryWriteStream& stream) const = 0;
  // The open form: records keyed by name, and null for whatever is at its default.
  virtual IValue WriteValue() const = 0;

  // These read into the live tree and raise the events of everything they store. They return false when the data runs
  // out or doesn't fit; what came before stays, and the tree can be read into again. Numbers and counts may lie beyond
  // their bounds, up to what their bits hold: whoever uses one as an index checks it.
  bool ReadImage(BinaryReadStream& stream);
  bool ReadDelta(BinaryReadStream& stream);
  bool ReadValue(const IValue& value);

  // The node's own part in reading and observing, for the node above it.
  virtual bool TryReadBinary(BinaryReadStream& stream, BinaryForm form) = 0;
  virtual bool TryReadValue(const IValue& value) = 0;
  virtual void Observe(DataObserver& observer) = 0;

 protected:
  IData() = default;
  // Makes the node, which is a member of the record, its next child. The key outlives both.
  void Enter(CompositeData& record, const char* key);
  // For collections: false also for a count that the rest of the data can't hold.
  static bool TryReadCount(BinaryReadStream& stream, int capacity, int& count);
};

// While one lives, the nodes that collections remove on this thread live on, for a handler may remove the very node
// that is being read or reported. Reading and changing a tree open one by themselves; others do who go on using a node
// that may have been removed.
class KeepRemoved {
 public:
  KeepRemoved() {
    if (!_outermost) _outermost = this;
  }
  ~KeepRemoved() {
    if (_outermost == this) _outermost = nullptr;
  }
  KeepRemoved(const KeepRemoved&) = delete;
  KeepRemoved& operator=(const KeepRemoved&) = delete;

  void Take(std::unique_ptr<IData> node) { _outermost->_removed.push_back(std::move(node)); }

 private:
  static constinit thread_local KeepRemoved* _outermost;

  std::vector<std::unique_ptr<IData>> _removed;
};

}  // namespace Framework::Replication
