#pragma once

#include <memory>
#include <string_view>
#include <utility>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Messages/Handlers.h"

// The events of which the game server tells the client without being asked. A struct lists them, in the same order as
// on the server. The client listens to those that it needs:
//
//   struct ClientEvents : EventHandlers {
//     EventHandler<std::int64_t>& RestartTsChanged = Add("RestartTsChanged", LongSerializer);
//     EventHandler<ChatMessageData>& NewChatMessageNotification = Add<ChatMessageData>("NewChatMessageNotification");
//   };
//   _restart = events.RestartTsChanged.Handler.Listen(On<&RestartController::SetTime>(this));
namespace Zendrik::Shared {

// Announces an event from the server, with its name and whether anybody listens to it.
using BeforeHandleEvent = Framework::Event<std::string_view, bool>;

// Reads the data of one kind of event, T, and passes it on to all who listen to Handler.
template <class T>
class EventHandler final : public Framework::IHandler<> {
 public:
  EventHandler(BeforeHandleEvent& beforeHandle, std::string_view name, Framework::ISerializer<T> serializer)
      : _beforeHandle(beforeHandle), _name(name), _serializer(std::move(serializer)) {}

  Framework::Event<const T&> Handler;

  void Handle(Framework::BinaryReadStream& stream) override {
    T payload{};
    if (!_serializer(stream, payload)) throw Framework::Error();
    _beforeHandle.Raise(_name, Handler.SubscriberCount() > 0);
    Handler.Raise(payload);
  }

 private:
  BeforeHandleEvent& _beforeHandle;
  std::string_view _name;
  Framework::ISerializer<T> _serializer;
};

class EventHandlers : public Framework::Handlers<> {
 public:
  // Raised before each event from the server, even if nobody listens to this event.
  BeforeHandleEvent BeforeHandle;

 protected:
  EventHandlers() : Handlers(0) {}

  template <class T>
  EventHandler<T>& Add(std::string_view name, bool (*serializer)(Framework::BinaryReadStream&, T&)) {
    return Add<T>(name, Framework::ISerializer<T>(serializer));
  }
  template <class T>
  EventHandler<T>& Add(std::string_view name, Framework::ISerializer<T> serializer) {
    auto handler = std::make_unique<EventHandler<T>>(BeforeHandle, name, std::move(serializer));
    EventHandler<T>& added = *handler;
    _handlers.push_back(std::move(handler));
    return added;
  }
  // Adds an event whose data is a record, such as ChatMessageData. The server sends all fields of the record.
  template <class T>
  EventHandler<T>& Add(std::string_view name) {
    return Add(name, +[](Framework::BinaryReadStream& stream, T& record) { return record.ReadImage(stream); });
  }
};

}  // namespace Zendrik::Shared
