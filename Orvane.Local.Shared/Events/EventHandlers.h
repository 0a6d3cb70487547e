#pragma once

#include <memory>
#include <string_view>
#include <utility>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Messages/Handlers.h"

// Events that the game server pushes. A table lists them in the order of their indices, so a new one goes to the end:
//
//   struct ClientEvents : EventHandlers {
//     EventHandler<std::int64_t>& RestartTsChanged = Add("RestartTsChanged", LongSerializer);
//     EventHandler<ChatMessageData>& NewChatMessageNotification = Add<ChatMessageData>("NewChatMessageNotification");
//   };
//   _restart = events.RestartTsChanged.Handler.Listen(On<&RestartController::SetTime>(this));
namespace Zendrik::Shared {

// The name of an event, and whether anybody listens.
using BeforeHandleEvent = Framework::Event<std::string_view, bool>;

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
  // Called before every event, also when nobody listens to it.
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
  // An event that carries a record, in its full image.
  template <class T>
  EventHandler<T>& Add(std::string_view name) {
    return Add(name, +[](Framework::BinaryReadStream& stream, T& record) { return record.ReadImage(stream); });
  }
};

}  // namespace Zendrik::Shared
