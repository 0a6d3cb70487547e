#pragma once

#include <memory>
#include <utility>
#include <vector>

// The data tree: what client and server both have, such as the player's state, and what they send to each other.
//
// A tree consists of nodes. A record (CompositeData) has children, each under a key. A list, a dictionary or a
// reference map has any number of items. A leaf, such as LongData, holds one value:
//
//   struct WeaponData : CompositeData {
//     LongData Cooldown{*this, "cooldown", 0, MaxLong};
//     DoubleData AttackMultiplier{*this, "attack_multiplier", 1.0};
//     ListData<ModuleData> Modules{*this, "modules", 8};
//   };
//
//   weapon.Cooldown.SetValue(500);  // also raises the event weapon.Cooldown.Changed
//
// A tree is sent and stored in three forms:
// - A full image has the values of all nodes, packed into as few bits as possible. It has no keys: both sides build the
//   same tree, so they know which value comes next. This means that you change the format when you change the order of
//   the children, a bound such as MaxLong, or a capacity such as 8.
// - A delta is like an image, but has only the nodes that have changed. Trees can read deltas, but not write them.
// - An IValue has the keys, and leaves out whatever is at its default: {"cooldown":500}. It can still be read after an
//   update that has added children or moved them, so files hold this form.
//
// To be told of all changes in a tree, use a DataObserver.
namespace Framework {

class BinaryReadStream;
class BinaryWriteStream;
class IValue;

}  // namespace Framework

namespace Framework::Replication {

class CompositeData;
class DataObserver;

enum class BinaryForm {
  Image,  // all values
  Delta,  // only what has changed: a bit before each child of a record tells whether that child follows
};

// All nodes of a tree must be used on the same thread.
class IData {
 public:
  IData(const IData&) = delete;
  IData& operator=(const IData&) = delete;
  virtual ~IData() = default;

  // Writes this node and all nodes below it as a full image. Throws an ArgumentError if a value is outside its bounds,
  // or if a collection has more items than its capacity.
  virtual void WriteBinary(BinaryWriteStream& stream) const = 0;
  // Records become dictionaries such as {"cooldown":500}, and whatever is at its default becomes null.
  virtual IValue WriteValue() const = 0;

  // Each of these functions reads one form of the data into this node and the nodes below it. These nodes raise their
  // events while the data is read. Returns false if the data ends too early or doesn't fit. The values that were read
  // before that stay, and you can read into the node again.
  //
  // Images and deltas can set numbers beyond their bounds: a number from 0 to 5 takes 3 bits, and these can also say 7.
  // So check such a number before you use it as an index.
  bool ReadImage(BinaryReadStream& stream);
  bool ReadDelta(BinaryReadStream& stream);
  bool ReadValue(const IValue& value);

  // These functions do the work of reading and observing for this kind of node. Only the node above calls them.
  // Everybody else calls ReadImage, ReadDelta or ReadValue, or makes a DataObserver.
  virtual bool TryReadBinary(BinaryReadStream& stream, BinaryForm form) = 0;
  virtual bool TryReadValue(const IValue& value) = 0;
  virtual void Observe(DataObserver& observer) = 0;

 protected:
  IData() = default;
  // Makes this node the next child of the record. The text of the key must exist at least as long as the record.
  void Enter(CompositeData& record, const char* key);
  // Returns false also if the rest of the data is too short for so many items. Otherwise, a damaged count could fill
  // the memory with billions of them.
  static bool TryReadCount(BinaryReadStream& stream, int capacity, int& count);
};

// Keeps removed items in memory until the end of a block. Lists and dictionaries destroy an item when it is removed,
// but the handler of an event may remove the very item that its caller is still using:
//
//   KeepRemoved keep;
//   LongData& timer = timers.Add("wave");  // a handler of timers.Added may remove the new timer at once
//   timer.SetValue(500);                   // is allowed all the same
//
// A KeepRemoved keeps the items of all trees on the current thread. The functions that read, add or remove something in
// a tree make one themselves.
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

  // Functions further up the call stack may still use the removed item.
  void Take(std::unique_ptr<IData> node) { _outermost->_removed.push_back(std::move(node)); }

 private:
  // The KeepRemoved that was made first on this thread. It keeps all removed items as long as it exists.
  static constinit thread_local KeepRemoved* _outermost;

  std::vector<std::unique_ptr<IData>> _removed;
};

}  // namespace Framework::Replication
