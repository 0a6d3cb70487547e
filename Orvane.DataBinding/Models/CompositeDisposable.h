#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "Orvane.Framework/Events/Event.h"

namespace DataBinding {

// Runs its action when it goes.
class DisposeAction {
 public:
  explicit DisposeAction(std::function<void()> action) : _action(std::move(action)) {}
  DisposeAction(DisposeAction&& other) noexcept : _action(std::exchange(other._action, nullptr)) {}
  ~DisposeAction();

 private:
  std::function<void()> _action;
};

// Keeps subscriptions, and whatever else ends when it is destroyed, and ends them in the order in which they came.
//
//   _shown.Add(Model().Close.Listen(On<&Gift::Close>(this)));
//   _shown.Listen(Model().Tab, [this](int tab) { Open(tab); });
//   _shown.Clear();
class CompositeDisposable {
 public:
  enum class Key : std::uint64_t {};

  CompositeDisposable() = default;
  CompositeDisposable(const CompositeDisposable&) = delete;
  CompositeDisposable& operator=(const CompositeDisposable&) = delete;
  ~CompositeDisposable() { Dispose(); }

  // After Dispose the item ends at once.
  template <class T>
  Key Add(T item) {
    return Hold(std::make_shared<T>(std::move(item)));
  }
  // To a property, a command or an event. The call may clear the collection.
  template <class Source, class Call>
  Key Listen(Source& source, Call call) {
    const auto listener = std::make_shared<Listener<Call>>(std::move(call));
    listener->Subscription = source.Listen(Framework::On(*listener));
    return Hold(listener);
  }
  // Ends the item; false when it isn't held.
  bool Remove(Key key);
  // Ends all items; the collection goes on taking new ones.
  void Clear();
  void Dispose();

  std::size_t Count() const { return _items.size(); }
  bool IsDisposed() const { return _isDisposed; }

 private:
  template <class Call>
  struct Listener {
    explicit Listener(Call call) : Callable(std::make_shared<Call>(std::move(call))) {}
    void operator()(auto&&... values) {
      const std::shared_ptr<Call> running = Callable;  // it may end this listener
      (*running)(values...);
    }

    std::shared_ptr<Call> Callable;
    Framework::Subscription Subscription;
  };

  Key Hold(std::shared_ptr<void> item);

  std::vector<std::pair<Key, std::shared_ptr<void>>> _items;
  std::uint64_t _added = 0;
  bool _isDisposed = false;
};

}  // namespace DataBinding
