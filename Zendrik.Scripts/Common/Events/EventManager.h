#pragma once

#include <any>

// Sends events from senders to listeners that don't know each other.
namespace Zendrik::Game {

enum class BusEventType { OnChangeTestValue };

class IEventSender {
 protected:
  ~IEventSender() = default;
};

class IEventListener {
 public:
  virtual void Notify(IEventSender* sender, BusEventType eventType, const std::any& data) = 0;

 protected:
  ~IEventListener() = default;
};

class EventManager {
 public:
  // A listener is told about each event once, even if it has subscribed several times. It must unsubscribe before it is
  // destroyed.
  static void Subscribe(BusEventType eventType, IEventListener& listener);
  static void Unsubscribe(BusEventType eventType, IEventListener& listener);
  // If a listener throws, the sender gets the error, and the remaining listeners aren't told.
  static void Notify(IEventSender* sender, BusEventType eventType, const std::any& data);
};

}  // namespace Zendrik::Game
