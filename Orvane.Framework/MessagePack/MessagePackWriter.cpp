#include "Orvane.Framework/MessagePack/MessagePackWriter.h"

#include <bit>
#include <type_traits>

#include "Orvane.Framework/MessagePack/MessagePackFormat.h"

namespace Framework {
namespace {

namespace Format = MessagePackFormat;

// `format` tells the reader which type the number has. The highest byte of the number comes first.
template <class T>
void WriteNumber(Bytes& to, std::uint8_t format, T value) {
  to.push_back(format);
  const auto bits = static_cast<std::make_unsigned_t<T>>(value);
  for (int shift = 8 * sizeof(T) - 8; shift >= 0; shift -= 8) to.push_back(static_cast<std::uint8_t>(bits >> shift));
}

// If `length` is below `limit`, one byte is enough: a list of 3 items begins with 0x93, where 0x90 is `shortFormat`.
void WriteLength(Bytes& to, std::uint8_t shortFormat, std::size_t limit, std::uint8_t format, std::size_t length) {
  if (length < limit) {
    to.push_back(static_cast<std::uint8_t>(shortFormat + length));
  } else {
    WriteNumber(to, format, static_cast<std::uint32_t>(length));
  }
}

void WriteText(Bytes& to, std::string_view text) {
  WriteLength(to, Format::ShortText, 32, Format::Text32, text.size());
  to.insert(to.end(), text.begin(), text.end());
}

// The pairs of the map have to follow.
void WriteMapSize(Bytes& to, std::size_t pairs) {
  WriteLength(to, Format::ShortMap, 16, Format::Map32, pairs);
}

void Write(Bytes& to, const IValue& value) {
  switch (value.Kind()) {
    case ValueKind::Null:
      to.push_back(Format::Null);
      break;
    case ValueKind::Bool:
      to.push_back(value.AsBool() ? Format::True : Format::False);
      break;
    case ValueKind::Byte: {
      const bool isSmall = value.AsByte() < Format::ShortMap;  // then the number is its own format
      if (!isSmall) to.push_back(Format::Unsigned8);
      to.push_back(value.AsByte());
      break;
    }
    case ValueKind::Short:
      WriteNumber(to, Format::Signed16, value.AsShort());
      break;
    case ValueKind::Int:
      WriteNumber(to, Format::Signed32, value.AsInt());
      break;
    case ValueKind::Long:
      WriteNumber(to, Format::Signed64, value.AsLong());
      break;
    case ValueKind::Float:
      WriteNumber(to, Format::Float32, std::bit_cast<std::uint32_t>(static_cast<float>(value.AsDouble())));
      break;
    case ValueKind::Double:
      WriteNumber(to, Format::Float64, std::bit_cast<std::uint64_t>(value.AsDouble()));
      break;
    case ValueKind::String:
      WriteText(to, value.AsString());
      break;
    case ValueKind::ByteArray: {
      const Bytes bytes = value.AsByteArray();
      WriteNumber(to, Format::Bytes32, static_cast<std::uint32_t>(bytes.size()));
      to.insert(to.end(), bytes.begin(), bytes.end());
      break;
    }
    case ValueKind::List:
      WriteLength(to, Format::ShortList, 16, Format::List32, value.Count());
      for (const IValue& item : value.AsList()) Write(to, item);
      break;
    case ValueKind::Map:
    case ValueKind::Dictionary:
      WriteMapSize(to, value.Count());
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

// The values in `pairs` are MessagePack already, so they are only copied.
Bytes WriteMessagePack(const WrittenPairs& pairs) {
  Bytes bytes;
  WriteMapSize(bytes, pairs.size());
  for (const auto& [key, value] : pairs) {
    WriteText(bytes, key);
    bytes.insert(bytes.end(), value.begin(), value.end());
  }
  return bytes;
}

}  // namespace Framework
