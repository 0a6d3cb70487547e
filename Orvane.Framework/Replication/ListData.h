#pragma once

#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Replication/CompositeData.h"
#include "Orvane.Framework/Replication/DataObserver.h"
#include "Orvane.Framework/Replication/Factory.h"
#include "Orvane.Framework/Replication/PositionIterator.h"

namespace Framework::Replication {

// The part of ListData that is the same for all types of items.
class BaseListData : public IData {
 public:
  // Raised after an item was removed, with the index that it had.
  Event<int> Removed;
  // Raised after Clear has removed all items. Removed isn't raised for them.
  Event<> Cleared;

  int Count() const { return static_cast<int>(_items.size()); }
  // Throws an IndexError if there is no such item.
  void RemoveAt(int index);
  // Begins with the last item. Throws an ArgumentRangeError if there are fewer.
  void RemoveLast(int count);
  void Clear();

  void WriteBinary(BinaryWriteStream& stream) const override;
  IValue WriteValue() const override;
  bool TryReadBinary(BinaryReadStream& stream, BinaryForm form) override;
  bool TryReadValue(const IValue& value) override;
  void Observe(DataObserver& observer) override;

  // For PositionIterator. A list has no gaps, so this returns the position itself, or -1 behind the last item.
  int SkipTo(int position) const { return position < Count() ? position : -1; }

 protected:
  explicit BaseListData(int capacity) : _capacity(capacity) {}
  IData& At(int index) const;
  IData& AddItem();

 private:
  // ListData implements these functions, because only it knows the type of the items.
  virtual std::unique_ptr<IData> Build() = 0;
  virtual void RaiseAdded(IData& item) = 0;
  virtual void ObserveAdded(DataObserver& observer) = 0;

  std::vector<std::unique_ptr<IData>> _items;
  int _capacity;
};

// A list in the data tree. It makes its items by itself; Add returns the new one:
//
//   ListData<ModuleData> Modules{*this, "modules", 8};
//   ListData<StringData> Tokens{*this, "tokens", 3, [] { return StringData(64); }};  // for items with arguments
//
//   user.Tokens.Add().SetValue("abc");
//   for (const StringData& token : user.Tokens) ...
//
// The number after the key is the capacity. A list can have more items, but then WriteBinary throws an error.
template <class T>
class ListData : public BaseListData {
 public:
  explicit ListData(int capacity, Factory<T> build = {}) : BaseListData(capacity), _build(std::move(build)) {}
  ListData(CompositeData& record, const char* key, int capacity, Factory<T> build = {})
      : ListData(capacity, std::move(build)) {
    Enter(record, key);
  }

  Event<T&> Added;

  T& Add() { return static_cast<T&>(AddItem()); }
  // Throws an IndexError if there is no such item.
  T& operator[](int index) const { return static_cast<T&>(At(index)); }

  PositionIterator<const ListData> begin() const { return PositionIterator(*this); }
  std::default_sentinel_t end() const { return {}; }
  T& Entry(int position) const { return (*this)[position]; }

 private:
  std::unique_ptr<IData> Build() override { return _build(); }
  void RaiseAdded(IData& item) override { Added.Raise(static_cast<T&>(item)); }
  void ObserveAdded(DataObserver& observer) override {
    observer.Hold(Added.Listen(On<&DataObserver::OnAdded>(&observer)));
  }

  Factory<T> _build;
};

}  // namespace Framework::Replication
