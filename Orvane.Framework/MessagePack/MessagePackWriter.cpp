#include "Orvane.Framework/MessagePack/MessagePackWriter.h"

#include <bit>
#include <type_traits>

namespace Framework {
namespace {

template <class T>
void WriteNumber(Bytes& to, std::uint8_t format, T value) {
  to.push_back(format);
  const auto bits = static_cast<std::make_unsigned_t<T>>(value);
  for (int shift = 8 * sizeof(T); shift > 0;) to.push_back(static_cast<std::uint8_t>(bits >> (shift -= 8)));
}

// A length that is below the limit lies in the format byte itself.
void WriteLength(Bytes& to, std::uint8_t shortFormat, std::size_t limit, std::uint8_t format, std::size_t length) {
  if (length < limit) {
    to.push_back(static_cast<std::uint8_t>(shortFormat + length));
  } else {
    WriteNumber(to, format, static_cast<std::uint32_t>(length));
  }
}

void WriteText(Bytes& to, std::string_view text) {
  WriteLength(to, 0xA0, 32, 0xDB, text.size());
  to.insert(to.end(), text.begin(), text.end());
}

void WriteCount(Bytes& to, std::size_t pairs) {
  WriteLength(to, 0x80, 16, 0xDF, pairs);
}

void Write(Bytes& to, const IValue& value) {
  switch (value.Kind()) {
    case ValueKind::Null:
      to.push_back(0xC0);
      break;
    case ValueKind::Bool:
      to.push_back(value.AsBool() ? 0xC3 : 0xC2);
      break;
    case ValueKind::Byte:
      if (value.AsByte() >= 0x80) to.push_back(0xCC);
      to.push_back(value.AsByte());
      break;
    case ValueKind::Short:
      WriteNumber(to, 0xD1, value.AsShort());
      break;
    case ValueKind::Int:
      WriteNumber(to, 0xD2, value.AsInt());
      break;
    case ValueKind::Long:
      WriteNumber(to, 0xD3, value.AsLong());
      break;
    case ValueKind::Float:
      WriteNumber(to, 0xCA, std::bit_cast<std::uint32_t>(static_cast<float>(value.AsDouble())));
      break;
    case ValueKind::Double:
      WriteNumber(to, 0xCB, std::bit_cast<std::uint64_t>(value.AsDouble()));
      break;
    case ValueKind::String:
      WriteText(to, value.AsString());
      break;
    case ValueKind::ByteArray: {
      const Bytes bytes = value.AsByteArray();
      WriteNumber(to, 0xC6, static_cast<std::uint32_t>(bytes.size()));
      to.insert(to.end(), bytes.begin(), bytes.end());
      break;
    }
    case ValueKind::List:
      WriteLength(to, 0x90, 16, 0xDD, value.Count());
      for (const IValue& item : value.AsList()) Write(to, item);
      break;
    case ValueKind::Map:
    case ValueKind::Dictionary:
      WriteCount(to, value.Count());
      for (const auto& [key, item] : value.AsMap()) {
        Write(to, key);
        Write(to, item);
      }
      break;
  }
}

}  // namespace

Bytes WriteMessagePack(const IValue& value) {
  Bytes bytes;
  Write(bytes, value);
  return bytes;
}

Bytes WriteMessagePack(const WrittenPairs& pairs) {
  Bytes bytes;
  WriteCount(bytes, pairs.size());
  for (const auto& [key, value] : pairs) {
    WriteText(bytes, key);
    bytes.insert(bytes.end(), value.begin(), value.end());
  }
  return bytes;
}

}  // namespace Framework
