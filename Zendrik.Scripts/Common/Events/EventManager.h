#pragma once

#include <any>

// Tells whoever listens to a kind of event, without knowing them.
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
  // A listener is told once, however often it subscribes, and unsubscribes before it goes.
  static void Subscribe(BusEventType eventType, IEventListener& listener);
  static void Unsubscribe(BusEventType eventType, IEventListener& listener);
  // An error of a listener ends the call and reaches the sender.
  static void Notify(IEventSender* sender, BusEventType eventType, const std::any& data);
};

}  // namespace Zendrik::Game
