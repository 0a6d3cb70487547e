#pragma once

#include <limits>
#include <optional>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Replication/CompositeData.h"
#include "Orvane.Framework/Replication/PrimitiveSerializers.h"

// The leaves of the data tree. Each holds one value:
//
//   BoolData IsOpen{*this, "is_open"};                       // false at first
//   BoolData IsVisible{*this, "is_visible", true};           // true at first
//   IntData Level{*this, "level", 1, 100, 1};                // from 1 to 100, and 1 at first
//   DoubleData Speed{*this, "speed", 1.0};                   // 1.0 at first
//   StringData Name{*this, "name", 64};                      // has up to 64 characters; is missing at first
//   ByteArrayData Reward{*this, "reward"};                   // has any number of bytes; is missing at first
//   ReferenceData<ClanRank> Rank{*this, "rank", clanRanks};  // an item of the registry clanRanks; null at first
//
// ByteData, ShortData and LongData are used like IntData, for whole numbers of 8, 16 and 64 bits.
//
// A leaf that is not a child of a record is made without the first two arguments: StringData(64) is an item of a list.
//
// SetValue accepts every value, but WriteBinary throws an error if the value is out of its bounds.
namespace Framework::Replication {

inline constexpr std::int16_t MinShort = std::numeric_limits<std::int16_t>::min();
inline constexpr std::int16_t MaxShort = std::numeric_limits<std::int16_t>::max();
inline constexpr std::int32_t MinInt = std::numeric_limits<std::int32_t>::min();
inline constexpr std::int32_t MaxInt = std::numeric_limits<std::int32_t>::max();
inline constexpr std::int64_t MinLong = std::numeric_limits<std::int64_t>::min();
inline constexpr std::int64_t MaxLong = std::numeric_limits<std::int64_t>::max();

class BasePrimitiveData : public IData {
 public:
  // Raised by each SetValue, and whenever new data is read into this node. The value may be the same as before.
  Event<> Changed;

  void Observe(DataObserver& observer) override;
};

// A leaf that holds a bool or a number. Unlike a text, this value can't be missing.
template <class Serializer>
class PrimitiveData : public BasePrimitiveData {
 public:
  using T = typename Serializer::Value;

  PrimitiveData(Serializer serializer, T defaultValue)
      : _serializer(serializer), _value(defaultValue), _defaultValue(defaultValue) {}

  T Value() const { return _value; }
  void SetValue(T value) {
    _value = value;
    Changed.Raise();
  }

  void WriteBinary(BinaryWriteStream& stream) const override { _serializer.WriteBinary(_value, stream); }
  IValue WriteValue() const override;
  bool TryReadBinary(BinaryReadStream& stream, BinaryForm) override {
    T value;
    if (!_serializer.TryReadBinary(stream, value)) return false;
    SetValue(value);
    return true;
  }
  bool TryReadValue(const IValue& raw) override;

 private:
  [[no_unique_address]] Serializer _serializer;
  T _value;
  T _defaultValue;
};

class BoolData : public PrimitiveData<BoolPrimitiveSerializer> {
 public:
  explicit BoolData(bool defaultValue = false) : PrimitiveData({}, defaultValue) {}
  BoolData(CompositeData& record, const char* key, bool defaultValue = false) : BoolData(defaultValue) {
    Enter(record, key);
  }
};

template <class T>
class NumberData : public PrimitiveData<NumberPrimitiveSerializer<T>> {
 public:
  NumberData(T minValue, T maxValue, T defaultValue = 0)
      : PrimitiveData<NumberPrimitiveSerializer<T>>({minValue, maxValue}, defaultValue) {}
  NumberData(CompositeData& record, const char* key, T minValue, T maxValue, T defaultValue = 0)
      : NumberData(minValue, maxValue, defaultValue) {
    this->Enter(record, key);
  }
};
using ByteData = NumberData<std::uint8_t>;
using ShortData = NumberData<std::int16_t>;
using IntData = NumberData<std::int32_t>;
using LongData = NumberData<std::int64_t>;

class DoubleData : public PrimitiveData<DoublePrimitiveSerializer> {
 public:
  explicit DoubleData(double defaultValue = 0) : PrimitiveData({}, defaultValue) {}
  DoubleData(CompositeData& record, const char* key, double defaultValue = 0) : DoubleData(defaultValue) {
    Enter(record, key);
  }
};

// A leaf that holds a text or bytes, which may be missing.
template <class Serializer>
class SequenceData : public BasePrimitiveData {
 public:
  using T = typename Serializer::Value;

  explicit SequenceData(std::int32_t maxLength = Serializer().MaxLength) : _serializer{maxLength} {}
  SequenceData(CompositeData& record, const char* key, std::int32_t maxLength = Serializer().MaxLength)
      : SequenceData(maxLength) {
    Enter(record, key);
  }

  const std::optional<T>& Value() const { return _value; }
  void SetValue(std::optional<T> value) {
    _value = std::move(value);
    Changed.Raise();
  }

  void WriteBinary(BinaryWriteStream& stream) const override;
  IValue WriteValue() const override;
  bool TryReadBinary(BinaryReadStream& stream, BinaryForm form) override;
  bool TryReadValue(const IValue& raw) override;

 private:
  std::optional<T> _value;
  Serializer _serializer;
};
using StringData = SequenceData<StringPrimitiveSerializer>;
using ByteArrayData = SequenceData<ByteArrayPrimitiveSerializer>;

// The part of ReferenceData that is the same for all types of items.
class BaseReferenceData : public BasePrimitiveData {
 public:
  void WriteBinary(BinaryWriteStream& stream) const override;
  IValue WriteValue() const override;
  bool TryReadBinary(BinaryReadStream& stream, BinaryForm form) override;
  bool TryReadValue(const IValue& raw) override;

 protected:
  explicit BaseReferenceData(const EnumRegistry& registry) : _serializer(registry) {}
  void SetItem(const EnumItem* value) {
    _value = value;
    Changed.Raise();
  }

  const EnumItem* _value = nullptr;

 private:
  ReferencePrimitiveSerializer _serializer;
};

// Refers to an item of a registry, such as a rank in a clan. It can also be null.
template <class T>
class ReferenceData : public BaseReferenceData {
 public:
  explicit ReferenceData(const Enum<T>& registry) : BaseReferenceData(registry) {}
  ReferenceData(CompositeData& record, const char* key, const Enum<T>& registry) : ReferenceData(registry) {
    Enter(record, key);
  }

  const T* Value() const { return static_cast<const T*>(_value); }
  void SetValue(const T* value) { SetItem(value); }
};

extern template class PrimitiveData<BoolPrimitiveSerializer>;
extern template class PrimitiveData<NumberPrimitiveSerializer<std::uint8_t>>;
extern template class PrimitiveData<NumberPrimitiveSerializer<std::int16_t>>;
extern template class PrimitiveData<NumberPrimitiveSerializer<std::int32_t>>;
extern template class PrimitiveData<NumberPrimitiveSerializer<std::int64_t>>;
extern template class PrimitiveData<DoublePrimitiveSerializer>;
extern template class SequenceData<StringPrimitiveSerializer>;
extern template class SequenceData<ByteArrayPrimitiveSerializer>;

}  // namespace Framework::Replication
