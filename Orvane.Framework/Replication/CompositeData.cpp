#include "Orvane.Framework/Replication/CompositeData.h"

#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Framework/Values/Value.h"

namespace Framework::Replication {

CompositeData::~CompositeData() {
  if (!_layout->IsShared) delete _layout;
}

void CompositeData::AddElsewhere(const char* key, const IData& child) {
  // Other records share the layout, and don't have this child at the same place. So this record first makes a copy.
  if (_layout->IsShared) _layout = new RecordLayout(_layout->Places);
  const_cast<RecordLayout*>(_layout)->Places.push_back(Locate(key, child));
}

void CompositeData::WriteBinary(BinaryWriteStream& stream) const {
  for (const RecordLayout::Place& child : _layout->Places) At(child).WriteBinary(stream);
}

// A child with its default value is null, and is left out.
IValue CompositeData::WriteValue() const {
  std::vector<std::pair<std::string_view, IValue>> values;
  for (const RecordLayout::Place& child : _layout->Places) {
    IValue value = At(child).WriteValue();
    if (!value.IsNull()) values.emplace_back(child.Key, std::move(value));
  }
  return values.empty() ? NullValue() : DictionaryValue(std::move(values));
}

// An image has all children in their order, and a delta only those that have changed.
bool CompositeData::TryReadBinary(BinaryReadStream& stream, BinaryForm form) {
  if (form == BinaryForm::Delta) return TryReadChangedChildren(stream);

  for (const RecordLayout::Place& child : _layout->Places) {
    if (!At(child).TryReadBinary(stream, form)) return false;
  }
  return true;
}

// In a delta, a 0 stands for a child that hasn't changed, and a 1 for one that has: 0 0 1 comes before the third child.
bool CompositeData::TryReadChangedChildren(BinaryReadStream& stream) {
  const std::vector<RecordLayout::Place>& children = _layout->Places;
  std::size_t next = 0;
  while (true) {
    std::size_t unchanged;
    if (!stream.TrySkipZeros(unchanged, children.size() - next)) return false;
    next += unchanged;
    if (next == children.size()) return true;

    if (!At(children[next]).TryReadBinary(stream, BinaryForm::Delta)) return false;
    ++next;
  }
}

// A child that is missing in the value gets its default.
bool CompositeData::TryReadValue(const IValue& value) {
  for (const RecordLayout::Place& child : _layout->Places) {
    if (!At(child).TryReadValue(value.TryGetNode(child.Key))) return false;
  }
  return true;
}

void CompositeData::Observe(DataObserver& observer) {
  for (const RecordLayout::Place& child : _layout->Places) At(child).Observe(observer);
}

}  // namespace Framework::Replication
