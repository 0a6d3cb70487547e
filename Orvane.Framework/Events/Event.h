#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>
#include <vector>

// Events with ordered subscribers.
//
//   Event<int, int> Changed;
//   Changed.Subscribe(On<&Screen::Redraw>(this));      // and Unsubscribe with an equal handler
//   _changed = model.Changed.Listen(On<&Screen::Redraw>(this));   // leaves when the Subscription goes
//
// A raise calls the handlers subscribed when it began, in order; an error of a handler ends it and reaches the raiser.
// A subscriber that may be destroyed while the event lives holds a Subscription: once that is gone the handler is never
// called again, not even by a raise that is already running. An event and its subscribers belong to one thread.
namespace Framework {

template <class... Args>
class Handler;

namespace Events {

using AnyFunction = void (*)();

struct Entry {
  void* Object;
  AnyFunction Function;
  std::uint32_t RemovedBy;  // the first raise that no longer sees the entry
};

// The subscribers of one event, shared by the event, its subscriptions and its running raises.
class Subscribers {
 public:
  void Retain() { ++_references; }
  void Release() {
    if (--_references == 0 && !IsRaising()) delete this;
  }

  void Add(void* object, AnyFunction function);
  // Takes out the last equal handler; raises that are already running still call it.
  bool Remove(void* object, AnyFunction function);
  // As Remove, but running raises pass over every equal handler that has left.
  void Forget(void* object, AnyFunction function, bool subscribed);
  std::size_t Count() const { return _live; }

  // The event has gone; running raises go on.
  void Close() {
    _closed = true;
    Release();
  }
  bool IsClosed() const { return _closed; }

  // One running raise: calls the handlers that were subscribed when it was made.
  class Raise {
   public:
    explicit Raise(Subscribers& subscribers)
        : _subscribers(subscribers), _number(++subscribers._raises), _end(subscribers._entries.size()) {}
    ~Raise() {
      if (_number == 1) _subscribers.EndRaising();
    }
    Raise(const Raise&) = delete;
    Raise& operator=(const Raise&) = delete;

    template <class Call>
    void ForEach(Call call) const {
// The loop costs as much as a short handler.
#pragma clang loop unroll_count(4)
      for (std::size_t i = 0; i < _end; ++i) {
        const Entry& entry = _subscribers._entries[i];
        if (entry.RemovedBy > _number) [[likely]]
          call(entry.Object, entry.Function);
      }
    }

   private:
    Subscribers& _subscribers;
    std::uint32_t _number;
    std::size_t _end;
  };

 private:
  bool IsRaising() const { return _raises != 0; }
  void EndRaising() {
    _raises = 0;
    if (_references == 0 || _live != _entries.size()) CleanUp();
  }
  void CleanUp();

  std::vector<Entry> _entries;
  std::size_t _live = 0;
  std::uint32_t _references = 1;
  std::uint32_t _raises = 0;  // those begun since the outermost one that runs, itself included
  bool _closed = false;
};

class EventBase {
 public:
  EventBase() = default;
  EventBase(const EventBase&) = delete;
  EventBase& operator=(const EventBase&) = delete;
  ~EventBase() {
    if (_subscribers) _subscribers->Close();
  }

  std::size_t SubscriberCount() const { return _subscribers ? _subscribers->Count() : 0; }

 protected:
  Subscribers& Ensure() {
    if (!_subscribers) _subscribers = new Subscribers;
    return *_subscribers;
  }

  Subscribers* _subscribers = nullptr;
};

}  // namespace Events

// An object and one of its operations. Two handlers are equal when both are the same.
template <class... Args>
class Handler {
 public:
  using Function = void (*)(void*, Args...);

  Handler(void* object, Function function) : _object(object), _function(function) {}

  void operator()(Args... args) const { _function(_object, std::forward<Args>(args)...); }
  bool operator==(const Handler&) const = default;

  void* Object() const { return _object; }
  Events::AnyFunction Erased() const { return reinterpret_cast<Events::AnyFunction>(_function); }

 private:
  void* _object;
  Function _function;
};

namespace Events {

template <auto Operation, class T>
struct Bound {
  T* Object;

  template <class... Args>
  operator Handler<Args...>() const {
    return {const_cast<void*>(static_cast<const void*>(Object)),
            [](void* object, Args... args) { (static_cast<T*>(object)->*Operation)(std::forward<Args>(args)...); }};
  }
};

template <class F>
struct BoundCall {
  F* Callable;

  template <class... Args>
  operator Handler<Args...>() const {
    return {const_cast<void*>(static_cast<const void*>(Callable)),
            [](void* callable, Args... args) { (*static_cast<F*>(callable))(std::forward<Args>(args)...); }};
  }
};

}  // namespace Events

// A handler for the operation of an object: On<&Screen::Redraw>(this).
template <auto Operation, class T>
Events::Bound<Operation, T> On(T* object) {
  return {object};
}

// A handler for a callable that somebody else keeps alive.
template <class F>
Events::BoundCall<F> On(F& callable) {
  return {&callable};
}

// Leaves the event when it is destroyed or replaced.
class Subscription {
 public:
  Subscription() = default;
  Subscription(Events::Subscribers& subscribers, void* object, Events::AnyFunction function)
      : _subscribers(&subscribers), _object(object), _function(function), _subscribed(true) {
    subscribers.Retain();
  }
  Subscription(Subscription&& other) noexcept
      : _subscribers(std::exchange(other._subscribers, nullptr)),
        _object(other._object),
        _function(other._function),
        _subscribed(std::exchange(other._subscribed, false)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    Subscription old(std::move(*this));
    std::swap(_subscribers, other._subscribers);
    _object = other._object;
    _function = other._function;
    _subscribed = std::exchange(other._subscribed, false);
    return *this;
  }
  ~Subscription() {
    if (!_subscribers) return;
    _subscribers->Forget(_object, _function, _subscribed);
    _subscribers->Release();
  }

  // Unsubscribes as the event's Unsubscribe does: a raise that is already running still calls the handler, as long as
  // this Subscription lives.
  void Leave() {
    if (std::exchange(_subscribed, false)) _subscribers->Remove(_object, _function);
  }
  // False once it has left or the event has gone.
  bool IsSubscribed() const { return _subscribed && !_subscribers->IsClosed(); }

 private:
  Events::Subscribers* _subscribers = nullptr;
  void* _object = nullptr;
  Events::AnyFunction _function = nullptr;
  bool _subscribed = false;
};

template <class... Args>
class Event : public Events::EventBase {
 public:
  using HandlerType = Handler<Args...>;

  void Subscribe(HandlerType handler) { Ensure().Add(handler.Object(), handler.Erased()); }
  // Removes the last subscription equal to the handler; without one, does nothing.
  void Unsubscribe(HandlerType handler) {
    if (_subscribers) _subscribers->Remove(handler.Object(), handler.Erased());
  }
  [[nodiscard]] Subscription Listen(HandlerType handler) {
    Subscribe(handler);
    return {*_subscribers, handler.Object(), handler.Erased()};
  }

  // The event itself may be destroyed by one of its handlers.
  void Raise(Args... args) const {
    if (!_subscribers || _subscribers->Count() == 0) return;
    const Events::Subscribers::Raise raise(*_subscribers);
    raise.ForEach([&](void* object, Events::AnyFunction function) {
      reinterpret_cast<typename HandlerType::Function>(function)(object, args...);
    });
  }
};

// A callable and its subscription in one: keeps calling for as long as it lives.
template <class F>
class Listener {
 public:
  template <class... Args>
  Listener(Event<Args...>& event, F callable)
      : _callable(std::move(callable)), _subscription(event.Listen(On(_callable))) {}
  Listener(const Listener&) = delete;
  Listener& operator=(const Listener&) = delete;

  void Leave() { _subscription.Leave(); }

 private:
  F _callable;
  Subscription _subscription;
};
template <class E, class F>
Listener(E&, F) -> Listener<F>;

}  // namespace Framework
