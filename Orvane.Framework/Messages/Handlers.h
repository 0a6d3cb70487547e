#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Replication/PrimitiveSerializers.h"
#include "Orvane.Framework/Results/Unit.h"
#include "Orvane.Framework/Streams/BinaryReadStream.h"

// What the game server tells the client unasked. An event begins with a byte, its index; its argument follows.
namespace Framework {

// Reads the argument of an event; false when it isn't there.
template <class T>
using ISerializer = std::function<bool(BinaryReadStream&, T&)>;

inline bool IntSerializer(BinaryReadStream& stream, std::int32_t& value) {
  return stream.TryReadInt(value);
}
inline bool LongSerializer(BinaryReadStream& stream, std::int64_t& value) {
  return stream.TryReadLong(value);
}
inline bool StringSerializer(BinaryReadStream& stream, std::string& value) {
  return stream.TryReadString(value);
}
inline bool UnitSerializer(BinaryReadStream&, Unit&) {
  return true;
}
// An item of a registry, which outlives the serializer.
template <class T>
ISerializer<const T*> ReferenceSerializer(const Replication::Enum<T>& registry) {
  return [serializer = Replication::ReferencePrimitiveSerializer(registry)](BinaryReadStream& stream, const T*& value) {
    const Replication::EnumItem* item;
    const bool read = serializer.TryReadBinary(stream, item);
    value = static_cast<const T*>(item);
    return read;
  };
}

// Gives each kind of event its index, in the order in which they are declared.
class Headers {
 public:
  std::uint8_t Count() const { return _count; }
  // There are 255 at most; the next throws an OverflowError.
  std::uint8_t GetNextIndex() {
    if (_count == 255) throw OverflowError();
    return _count++;
  }

 private:
  std::uint8_t _count = 0;
};

// One kind of event: where its handler sits, and how its argument is read.
template <class T>
struct CastHeader {
  std::uint8_t Index;
  ISerializer<T> Serializer;
};

template <class... Arguments>
class IHandler {
 public:
  virtual ~IHandler() = default;
  virtual void Handle(BinaryReadStream& stream, Arguments... arguments) = 0;
};

// The handlers of all events, by index. Whoever derives from it fills them in.
template <class... Arguments>
class Handlers {
 public:
  explicit Handlers(std::uint8_t count) : _handlers(count) {}

  // Reads the index and hands the rest of the stream to the handler. Without an index or a handler it throws an Error.
  void Handle(BinaryReadStream& stream, Arguments... arguments) {
    std::uint8_t index;
    IHandler<Arguments...>* handler = stream.TryReadByte(index) ? TryGetHandler(index) : nullptr;
    if (!handler) throw Error();
    handler->Handle(stream, arguments...);
  }
  IHandler<Arguments...>* TryGetHandler(std::uint8_t index) const {
    return index < _handlers.size() ? _handlers[index].get() : nullptr;
  }

 protected:
  std::vector<std::unique_ptr<IHandler<Arguments...>>> _handlers;
};

}  // namespace Framework
