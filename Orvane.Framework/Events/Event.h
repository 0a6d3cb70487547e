#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>
#include <vector>

// An event calls everybody who has subscribed to it:
//
//   Event<int, int> Changed;                                      // each handler gets two numbers
//   Changed.Subscribe(On<&Screen::Redraw>(this));
//   Changed.Raise(1, 2);                                          // calls Redraw(1, 2)
//   Changed.Unsubscribe(On<&Screen::Redraw>(this));
//
//   _changed = model.Changed.Listen(On<&Screen::Redraw>(this));   // until the Subscription _changed is destroyed
//
// Raise calls the handlers in the order in which they subscribed. If somebody subscribes or unsubscribes while a Raise
// is running, this only counts from the next Raise on. If a handler throws an error, the handlers after it aren't
// called, and the error reaches whoever called Raise.
//
// If a subscriber may be destroyed before the event, it must use Listen. Once its Subscription is destroyed, the
// handler is never called again, not even by a Raise that is still running.
//
// An event and its subscribers belong to one thread.
namespace Framework {

template <class... Args>
class Handler;

namespace Events {

// A handler's function without the types of its arguments.
using AnyFunction = void (*)();

// If a handler unsubscribes while Raise is running, its entry stays in the list until Raise has ended.
struct Entry {
  void* Object;
  AnyFunction Function;
  std::uint32_t FirstRaiseWithout;  // calls of Raise are numbered: from this one on, they leave out the handler
};

// A handler may destroy the event while Raise is running. So the event, its Subscriptions and Raise share this list,
// and it is deleted when none of them needs it any more.
class Subscribers {
 public:
  void Retain() { ++_references; }
  void Release() {
    if (--_references == 0 && !IsRaising()) delete this;
  }

  void Add(void* object, AnyFunction function);
  // If Raise is running at the moment, it still calls the handler. Returns false if the handler wasn't subscribed.
  bool Remove(void* object, AnyFunction function);
  // Called when a Subscription is destroyed. From now on, not even a Raise that is already running calls the handler:
  // its object may be destroyed too.
  void Forget(void* object, AnyFunction function, bool isStillSubscribed);
  std::size_t Count() const { return _live; }

  // If Raise is running while the event is destroyed, it still calls the remaining handlers.
  void Close() {
    _closed = true;
    Release();
  }
  bool IsClosed() const { return _closed; }

  // One call of Event::Raise. It calls the handlers that were subscribed when it began.
  class Raise {
   public:
    explicit Raise(Subscribers& subscribers)
        : _subscribers(subscribers), _number(++subscribers._raises), _end(subscribers._entries.size()) {}
    ~Raise() {
      const bool isOutermost = _number == 1;  // a handler may raise the event again, but that ends before this does
      if (isOutermost) _subscribers.EndRaising();
    }
    Raise(const Raise&) = delete;
    Raise& operator=(const Raise&) = delete;

    template <class Call>
    void ForEach(Call call) const {
// This loop is unrolled, because the loop itself takes as long as a short handler.
#pragma clang loop unroll_count(4)
      for (std::size_t i = 0; i < _end; ++i) {
        const Entry& entry = _subscribers._entries[i];
        if (entry.FirstRaiseWithout > _number) [[likely]]
          call(entry.Object, entry.Function);
      }
    }

   private:
    Subscribers& _subscribers;
    std::uint32_t _number;
    std::size_t _end;  // handlers from here on have subscribed after this Raise began
  };

 private:
  bool IsRaising() const { return _raises != 0; }
  void EndRaising() {
    _raises = 0;
    const bool haveSomeLeft = _live != _entries.size();
    if (haveSomeLeft || _references == 0) CleanUp();
  }
  void CleanUp();

  std::vector<Entry> _entries;
  std::size_t _live = 0;          // how many entries are still subscribed
  std::uint32_t _references = 1;  // the event, if it still exists, and its Subscriptions
  std::uint32_t _raises = 0;      // how many calls of Raise have begun since the outermost one, which has the number 1
  bool _closed = false;
};

// The part of an event that doesn't depend on the types of its arguments.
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
  // An event without subscribers takes hardly any memory.
  Subscribers& Ensure() {
    if (!_subscribers) _subscribers = new Subscribers;
    return *_subscribers;
  }

  Subscribers* _subscribers = nullptr;
};

}  // namespace Events

// An object and the member function that an event calls on it. The function On makes a Handler.
template <class... Args>
class Handler {
 public:
  using Function = void (*)(void*, Args...);

  Handler(void* object, Function function) : _object(object), _function(function) {}

  void operator()(Args... args) const { _function(_object, std::forward<Args>(args)...); }
  bool operator==(const Handler&) const = default;

  void* Object() const { return _object; }
  // Subscribers keeps the functions of all events without the types of their arguments.
  Events::AnyFunction Erased() const { return reinterpret_cast<Events::AnyFunction>(_function); }

 private:
  void* _object;
  Function _function;
};

namespace Events {

// What On<&Screen::Redraw>(this) returns. Passed to an event, it turns into a Handler for this event's arguments.
template <auto Operation, class T>
struct Bound {
  T* Object;

  template <class... Args>
  operator Handler<Args...>() const {
    return {const_cast<void*>(static_cast<const void*>(Object)),
            [](void* object, Args... args) { (static_cast<T*>(object)->*Operation)(std::forward<Args>(args)...); }};
  }
};

// What On(callable) returns.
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

// Makes a handler of a member function: On<&Screen::Redraw>(this).
template <auto Operation, class T>
Events::Bound<Operation, T> On(T* object) {
  return {object};
}

// The lambda must exist for as long as it is subscribed.
template <class F>
Events::BoundCall<F> On(F& callable) {
  return {&callable};
}

// Keeps a handler subscribed to an event, until this object is destroyed or another Subscription is assigned to it.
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
    Subscription old(std::move(*this));  // unsubscribes at the end of this function
    _subscribers = std::exchange(other._subscribers, nullptr);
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

  // Unsubscribes the handler, but if the event is being raised at the moment, it may still be called this last time. If
  // you destroy the Subscription instead, the handler is never called again.
  void Leave() {
    if (!_subscribed) return;
    _subscribed = false;
    _subscribers->Remove(_object, _function);
  }
  bool IsSubscribed() const { return _subscribed && !_subscribers->IsClosed(); }  // closed: the event is destroyed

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
  // If the handler has subscribed several times, only the last subscription ends.
  void Unsubscribe(HandlerType handler) {
    if (_subscribers) _subscribers->Remove(handler.Object(), handler.Erased());
  }
  // Subscribes the handler for as long as the returned Subscription exists.
  [[nodiscard]] Subscription Listen(HandlerType handler) {
    Subscribe(handler);
    return {*_subscribers, handler.Object(), handler.Erased()};
  }

  // A handler may destroy this event.
  void Raise(Args... args) const {
    if (!_subscribers || _subscribers->Count() == 0) return;
    const Events::Subscribers::Raise raise(*_subscribers);
    raise.ForEach([&](void* object, Events::AnyFunction function) {
      reinterpret_cast<typename HandlerType::Function>(function)(object, args...);
    });
  }
};

// Calls a lambda whenever an event is raised, for as long as this object exists:
//
//   Listener onChanged(model.Changed, [this](int before, int now) { Redraw(now); });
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
