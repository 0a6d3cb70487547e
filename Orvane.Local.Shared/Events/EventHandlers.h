#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Replication/Data.h"
#include "Orvane.Framework/Results/Unit.h"
#include "Orvane.Framework/Streams/BinaryReadStream.h"

// Events that the server pushes. A table lists them in the order of their indices, so a new one goes to the end:
//
//   struct ClientEvents : EventHandlers {
//     EventHandler<std::int64_t> RestartTsChanged{*this, "RestartTsChanged"};
//     EventHandler<ChatMessageData> NewChatMessageNotification{*this, "NewChatMessageNotification"};
//   };
//   _restart = events.RestartTsChanged.Handler.Listen(On<&RestartController::SetTime>(this));
namespace Zendrik::Shared {

class EventHandlers {
 public:
  EventHandlers() = default;
  EventHandlers(const EventHandlers&) = delete;
  EventHandlers& operator=(const EventHandlers&) = delete;

  // Reads an index and the event's payload, and calls those who listen. Throws when the data doesn't hold them.
  void Handle(Framework::BinaryReadStream& stream);

  // Called before every event with its name, and whether anybody listens.
  Framework::Event<std::string_view, bool> BeforeHandle;

 protected:
  class Entry {
   public:
    Entry(EventHandlers& table, std::string_view name) : _table(table), _name(name) { table._entries.push_back(this); }
    virtual void Handle(Framework::BinaryReadStream& stream) = 0;

   protected:
    ~Entry() = default;
    void Announce(bool hasHandler) const { _table.BeforeHandle.Raise(_name, hasHandler); }

   private:
    EventHandlers& _table;
    std::string_view _name;
  };
  template <class T>
  friend class EventHandler;

 private:
  std::vector<Entry*> _entries;
};

// One payload as the server writes it.
inline bool TryReadPayload(Framework::BinaryReadStream&, Framework::Unit&) {
  return true;
}
inline bool TryReadPayload(Framework::BinaryReadStream& stream, std::int32_t& value) {
  return stream.TryReadInt(value);
}
inline bool TryReadPayload(Framework::BinaryReadStream& stream, std::int64_t& value) {
  return stream.TryReadLong(value);
}
inline bool TryReadPayload(Framework::BinaryReadStream& stream, std::string& value) {
  return stream.TryReadString(value);
}
inline bool TryReadPayload(Framework::BinaryReadStream& stream, Framework::Replication::IData& record) {
  return record.ReadImage(stream);
}
// An item of the registry T::Enum().
template <class T>
bool TryReadPayload(Framework::BinaryReadStream& stream, const T*& item) {
  std::int32_t index = 0;
  if (T::Enum().Count() > 1 && !stream.TryReadInt(index, 0, T::Enum().Count() - 1)) return false;
  item = T::Enum().TryFromIndex(index);
  return item != nullptr;
}

template <class T>
class EventHandler final : EventHandlers::Entry {
 public:
  EventHandler(EventHandlers& table, std::string_view name) : Entry(table, name) {}

  Framework::Event<const T&> Handler;

 private:
  void Handle(Framework::BinaryReadStream& stream) override {
    T payload{};
    if (!TryReadPayload(stream, payload)) throw Framework::Error();
    Announce(Handler.SubscriberCount() > 0);
    Handler.Raise(payload);
  }
};

}  // namespace Zendrik::Shared
