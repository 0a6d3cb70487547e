#pragma once

#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Replication/CompositeData.h"
#include "Orvane.Framework/Replication/DataObserver.h"
#include "Orvane.Framework/Replication/Factory.h"
#include "Orvane.Framework/Replication/PositionIterator.h"

namespace Framework::Replication {

// What all lists share.
class BaseListData : public IData {
 public:
  // Raised after the change. Cleared stands for all the items at once.
  Event<int> Removed;
  Event<> Cleared;

  int Count() const { return static_cast<int>(_items.size()); }
  void RemoveAt(int index);
  // From the end on, one by one.
  void RemoveLast(int count);
  void Clear();

  void WriteBinary(BinaryWriteStream& stream) const override;
  IValue WriteValue() const override;
  bool TryReadBinary(BinaryReadStream& stream, BinaryForm form) override;
  bool TryReadValue(const IValue& value) override;
  void Observe(DataObserver& observer) override;

  int SkipTo(int position) const { return position < Count() ? position : -1; }

 protected:
  explicit BaseListData(int capacity) : _capacity(capacity) {}
  IData& At(int index) const;
  IData& AddItem();

 private:
  virtual std::unique_ptr<IData> Build() = 0;
  virtual void RaiseAdded(IData& item) = 0;
  virtual void ObserveAdded(DataObserver& observer) = 0;

  std::vector<std::unique_ptr<IData>> _items;
  int _capacity;
};

// Items in order, each made by the list itself:
//
//   ListData<ModuleData> Modules{*this, "modules", 8};
//   ListData<StringData> Tokens{*this, "tokens", 3, [] { return StringData(64); }};
//
// The capacity bounds what can be written, not what can be added.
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
  // Outside the list: IndexError.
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
