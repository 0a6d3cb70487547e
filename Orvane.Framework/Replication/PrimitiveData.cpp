#include "Orvane.Framework/Replication/PrimitiveData.h"

#include <algorithm>

#include "Orvane.Framework/Replication/DataObserver.h"
#include "Orvane.Framework/Text/Utf8.h"
#include "Orvane.Framework/Values/Value.h"

namespace Framework::Replication {

void BasePrimitiveData::Observe(DataObserver& observer) {
  observer.Watch(Changed);
  observer.FindLeaf();
}

template <class Serializer>
IValue PrimitiveData<Serializer>::WriteValue() const {
  return _value == _defaultValue ? NullValue() : _serializer.WriteValue(_value);
}

// Null stands for the default value.
template <class Serializer>
bool PrimitiveData<Serializer>::TryReadValue(const IValue& raw) {
  T value = _defaultValue;
  if (!raw.IsNull()) {
    if (!_serializer.TryReadValue(raw, value)) return false;

    // An update of the configuration can narrow the bounds of a stored number. The number is then moved to the nearest
    // bound. Otherwise, WriteBinary would throw an error, and the whole tree couldn't be written any more.
    if constexpr (requires { _serializer.MaxValue; }) {
      value = std::min(value, _serializer.MaxValue);
      value = std::max(value, _serializer.MinValue);
    }
  }
  SetValue(value);
  return true;
}

template class PrimitiveData<BoolPrimitiveSerializer>;
template class PrimitiveData<NumberPrimitiveSerializer<std::uint8_t>>;
template class PrimitiveData<NumberPrimitiveSerializer<std::int16_t>>;
template class PrimitiveData<NumberPrimitiveSerializer<std::int32_t>>;
template class PrimitiveData<NumberPrimitiveSerializer<std::int64_t>>;
template class PrimitiveData<DoublePrimitiveSerializer>;

template <class Serializer>
void SequenceData<Serializer>::WriteBinary(BinaryWriteStream& stream) const {
  stream.WriteBool(_value.has_value());
  if (_value) _serializer.WriteBinary(*_value, stream);
}

template <class Serializer>
IValue SequenceData<Serializer>::WriteValue() const {
  return _value ? _serializer.WriteValue(*_value) : NullValue();
}

template <class Serializer>
bool SequenceData<Serializer>::TryReadBinary(BinaryReadStream& stream, BinaryForm) {
  bool isPresent;
  if (!stream.TryReadBool(isPresent)) return false;
  if (isPresent) {
    typename Serializer::View view;
    if (!_serializer.TryReadBinary(stream, view)) return false;
    if (!_value) _value.emplace();
    _value->assign(view.begin(), view.end());  // uses the memory of the old value again
  } else {
    _value.reset();
  }
  Changed.Raise();
  return true;
}

// Null means that there is no value.
template <class Serializer>
bool SequenceData<Serializer>::TryReadValue(const IValue& raw) {
  std::optional<T> value;
  if (!raw.IsNull()) {
    value.emplace();
    if (!_serializer.TryReadValue(raw, *value)) return false;

    // An update of the configuration can lower the maximal length of a stored text. A text that is too long is cut,
    // because it couldn't be written any more. Bytes are not cut, because a part of them is of no use.
    if constexpr (std::same_as<T, std::string>) {
      const std::string_view fitting = CutToUtf16Length(*value, static_cast<std::size_t>(_serializer.MaxLength));
      value->resize(fitting.size());
    }
  }
  SetValue(std::move(value));
  return true;
}

template class SequenceData<StringPrimitiveSerializer>;
template class SequenceData<ByteArrayPrimitiveSerializer>;

void BaseReferenceData::WriteBinary(BinaryWriteStream& stream) const {
  stream.WriteBool(_value != nullptr);
  if (_value) _serializer.WriteBinary(_value, stream);
}

IValue BaseReferenceData::WriteValue() const {
  return _value ? _serializer.WriteValue(_value) : NullValue();
}

bool BaseReferenceData::TryReadBinary(BinaryReadStream& stream, BinaryForm) {
  bool isPresent;
  const EnumItem* value = nullptr;
  if (!stream.TryReadBool(isPresent)) return false;
  if (isPresent && !_serializer.TryReadBinary(stream, value)) return false;
  SetItem(value);
  return true;
}

bool BaseReferenceData::TryReadValue(const IValue& raw) {
  const EnumItem* value = nullptr;
  if (!raw.IsNull() && !_serializer.TryReadValue(raw, value)) return false;
  SetItem(value);
  return true;
}

}  // namespace Framework::Replication
