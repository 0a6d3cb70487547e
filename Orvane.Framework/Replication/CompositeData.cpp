#include "Orvane.Framework/Replication/CompositeData.h"

#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Framework/Values/Value.h"

namespace Framework::Replication {

CompositeData::~CompositeData() {
  if (!_layout->IsShared) delete _layout;
}

void CompositeData::AddElsewhere(const char* key, const IData& child) {
  if (_layout->IsShared) _layout = new RecordLayout(_layout->Places);
  const_cast<RecordLayout*>(_layout)->Places.push_back(Locate(key, child));
}

void CompositeData::WriteBinary(BinaryWriteStream& stream) const {
  for (const RecordLayout::Place& child : _layout->Places) At(child).WriteBinary(stream);
}

IValue CompositeData::WriteValue() const {
  std::vector<std::pair<std::string_view, IValue>> values;
  for (const RecordLayout::Place& child : _layout->Places) {
    IValue value = At(child).WriteValue();
    if (!value.IsNull()) values.emplace_back(child.Key, std::move(value));
  }
  return values.empty() ? NullValue() : DictionaryValue(std::move(values));
}

bool CompositeData::TryReadBinary(BinaryReadStream& stream, BinaryForm form) {
  const auto& children = _layout->Places;
  if (form == BinaryForm::Image) {
    for (const RecordLayout::Place& child : children) {
      if (!At(child).TryReadBinary(stream, form)) return false;
    }
    return true;
  }
  for (std::size_t i = 0, unchanged; stream.TrySkipZeros(unchanged, children.size() - i); ++i) {
    i += unchanged;
    if (i == children.size()) return true;
    if (!At(children[i]).TryReadBinary(stream, form)) return false;
  }
  return false;
}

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
