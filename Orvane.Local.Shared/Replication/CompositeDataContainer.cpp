#include "Orvane.Local.Shared/Replication/CompositeDataContainer.h"

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Values/Value.h"

namespace Zendrik::Shared {

using namespace Framework;

// The record is created at the first call. Returns null if there is no class for this Type.
Replication::IData* BaseDataContainer::Lazy::Find() const {
  const auto kind = static_cast<std::size_t>(_type.Value());
  if (!_record && kind < _kinds.size()) _record = _kinds[kind]();
  return _record.get();
}

Replication::IData& BaseDataContainer::Lazy::Get() const {
  if (IData* record = Find()) return *record;
  throw IndexError();
}

void BaseDataContainer::Lazy::WriteBinary(BinaryWriteStream& stream) const {
  Get().WriteBinary(stream);
}

IValue BaseDataContainer::Lazy::WriteValue() const {
  return Get().WriteValue();
}

bool BaseDataContainer::Lazy::TryReadBinary(BinaryReadStream& stream, Replication::BinaryForm form) {
  IData* record = Find();
  return record && record->TryReadBinary(stream, form);
}

bool BaseDataContainer::Lazy::TryReadValue(const IValue& value) {
  IData* record = Find();
  return record && record->TryReadValue(value);
}

void BaseDataContainer::Lazy::Observe(Replication::DataObserver& observer) {
  // If the record doesn't exist yet, it isn't created here, because Type may still be set to another kind.
  if (_record) _record->Observe(observer);
}

}  // namespace Zendrik::Shared
