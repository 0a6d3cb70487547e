#include "Orvane.Framework/Replication/CompositeData.h"

#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Framework/Values/Value.h"

namespace Framework::Replication {

void CompositeData::WriteBinary(BinaryWriteStream& stream) const {
  for (const IData* child = _first; child; child = child->_next) child->WriteBinary(stream);
}

IValue CompositeData::WriteValue() const {
  std::vector<std::pair<std::string_view, IValue>> values;
  for (const IData* child = _first; child; child = child->_next) {
    IValue value = child->WriteValue();
    if (!value.IsNull()) values.emplace_back(child->_key, std::move(value));
  }
  return values.empty() ? NullValue() : DictionaryValue(std::move(values));
}

bool CompositeData::TryReadBinary(BinaryReadStream& stream, BinaryForm form) {
  for (IData* child = _first; child; child = child->_next) {
    bool changed = true;
    if (form == BinaryForm::Delta && !stream.TryReadBool(changed)) return false;
    if (changed && !child->TryReadBinary(stream, form)) return false;
  }
  return true;
}

bool CompositeData::TryReadValue(const IValue& value) {
  for (IData* child = _first; child; child = child->_next) {
    if (!child->TryReadValue(value.TryGetNode(child->_key))) return false;
  }
  return true;
}

void CompositeData::Observe(DataObserver& observer) {
  for (IData* child = _first; child; child = child->_next) child->Observe(observer);
}

}  // namespace Framework::Replication
