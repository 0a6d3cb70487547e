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

// Handlers for events that the game server sends to the client, such as "the other player has sent an emote". An event
// consists of one byte, which is the index of its kind, and an argument, such as the number of the emote.
namespace Framework {

// Reads the argument of an event, as IntSerializer does. Returns false if the data doesn't have it.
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
// For events without an argument.
inline bool UnitSerializer(BinaryReadStream&, Unit&) {
  return true;
}
// For arguments that are items of a registry (Replication/Enum.h). It must exist as long as the serializer is used.
template <class T>
ISerializer<const T*> ReferenceSerializer(const Replication::Enum<T>& registry) {
  return [serializer = Replication::ReferencePrimitiveSerializer(registry)](BinaryReadStream& stream, const T*& value) {
    const Replication::EnumItem* item;
    const bool read = serializer.TryReadBinary(stream, item);
    value = static_cast<const T*>(item);
    return read;
  };
}

// Numbers the kinds of events: the one that is declared first has the index 0.
class Headers {
 public:
  std::uint8_t Count() const { return _count; }
  // Throws if there are 255 kinds of events already, because the index is sent as one byte.
  std::uint8_t GetNextIndex() {
    if (_count == 255) throw OverflowError();
    return _count++;
  }

 private:
  std::uint8_t _count = 0;
};

// One kind of event.
template <class T>
struct CastHeader {
  std::uint8_t Index;
  ISerializer<T> Serializer;
};

// Handles one kind of event. Arguments are the types of further values that whoever calls Handlers::Handle passes on.
template <class... Arguments>
class IHandler {
 public:
  virtual ~IHandler() = default;
  // `stream` contains the event's argument.
  virtual void Handle(BinaryReadStream& stream, Arguments... arguments) = 0;
};

// Finds the right handler for each event that arrives. A derived class fills the list of handlers.
template <class... Arguments>
class Handlers {
 public:
  explicit Handlers(std::uint8_t count) : _handlers(count) {}

  void Handle(BinaryReadStream& stream, Arguments... arguments) {
    std::uint8_t index;
    if (!stream.TryReadByte(index)) throw Error();
    IHandler<Arguments...>* const handler = TryGetHandler(index);
    if (!handler) throw Error();
    handler->Handle(stream, arguments...);
  }
  IHandler<Arguments...>* TryGetHandler(std::uint8_t index) const {
    return index < _handlers.size() ? _handlers[index].get() : nullptr;
  }

 protected:
  // By the index of their events. An element is null if nobody handles that kind of event.
  std::vector<std::unique_ptr<IHandler<Arguments...>>> _handlers;
};

}  // namespace Framework
