#include "Orvane.Framework/Replication/ListData.h"

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"
#include "Orvane.Framework/Values/Value.h"

namespace Framework::Replication {

IData& BaseListData::At(int index) const {
  if (index < 0 || index >= Count()) throw IndexError();
  return *_items[static_cast<std::size_t>(index)];
}

IData& BaseListData::AddItem() {
  KeepRemoved keep;  // a handler of Added may remove the item, which the next handler still gets
  IData& item = *_items.emplace_back(Build());
  RaiseAdded(item);
  return item;
}

void BaseListData::RemoveAt(int index) {
  At(index);  // throws an error if there is no such item
  // Somebody up the call stack may still be using the item. If there is a KeepRemoved up there, it gets the item.
  KeepRemoved keep;
  const auto position = _items.begin() + index;
  keep.Take(std::move(*position));
  _items.erase(position);
  Removed.Raise(index);
}

void BaseListData::RemoveLast(int count) {
  const int end = Count();
  if (count < 0 || count > end) {
    throw ArgumentRangeError("Specified argument was out of the range of valid values.");
  }
  for (int index = end - 1; index >= end - count; --index) {
    if (index < Count()) RemoveAt(index);  // a handler of Removed may have removed more items
  }
}

void BaseListData::Clear() {
  if (_items.empty()) return;
  // Somebody up the call stack may still be using an item. If there is a KeepRemoved up there, it gets the items.
  KeepRemoved keep;
  for (std::unique_ptr<IData>& item : _items) keep.Take(std::move(item));
  _items.clear();
  Cleared.Raise();
}

void BaseListData::WriteBinary(BinaryWriteStream& stream) const {
  stream.WriteInt(Count(), 0, _capacity);
  for (const std::unique_ptr<IData>& item : _items) item->WriteBinary(stream);
}

IValue BaseListData::WriteValue() const {
  if (_items.empty()) return NullValue();
  std::vector<IValue> values;
  values.reserve(_items.size());
  for (const std::unique_ptr<IData>& item : _items) values.push_back(item->WriteValue());
  return ListValue(std::move(values));
}

// Items that exist already are changed, and not replaced, so code that uses them can go on.
bool BaseListData::TryReadBinary(BinaryReadStream& stream, BinaryForm form) {
  int count;
  if (!TryReadCount(stream, _capacity, count)) return false;
  if (count < Count()) RemoveLast(Count() - count);

  for (int i = 0; i < count; ++i) {
    // Handlers may remove items meanwhile, so the count is looked at each time.
    IData& item = i < Count() ? At(i) : AddItem();
    if (!item.TryReadBinary(stream, form)) return false;
  }
  return true;
}

bool BaseListData::TryReadValue(const IValue& value) {
  if (value.IsNull()) {
    Clear();
    return true;
  }
  std::span<const IValue> items;
  if (!value.TryAsList(items)) return false;

  // An update of the configuration can lower the capacity of a stored list. Items beyond it are left out, because the
  // list couldn't be written any more.
  items = items.first(std::min(items.size(), static_cast<std::size_t>(_capacity)));
  for (std::size_t i = 0; i < items.size(); ++i) {
    IData& item = i < _items.size() ? *_items[i] : AddItem();
    if (!item.TryReadValue(items[i])) return false;
  }
  if (_items.size() > items.size()) RemoveLast(static_cast<int>(_items.size() - items.size()));
  return true;
}

void BaseListData::Observe(DataObserver& observer) {
  for (int i = 0; i < Count(); ++i) At(i).Observe(observer);
  ObserveAdded(observer);
  observer.Watch(Removed);
  observer.Watch(Cleared);
}

}  // namespace Framework::Replication
