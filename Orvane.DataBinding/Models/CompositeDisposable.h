#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "Orvane.Framework/Events/Event.h"

namespace DataBinding {

// Added to a CompositeDisposable, it calls the function when the collection is cleared or destroyed.
class DisposeAction {
 public:
  explicit DisposeAction(std::function<void()> action) : _action(std::move(action)) {}
  DisposeAction(DisposeAction&& other) noexcept : _action(std::exchange(other._action, nullptr)) {}
  ~DisposeAction();

 private:
  std::function<void()> _action;
};

// Keeps what has to end together, usually the subscriptions of a screen that is shown. Each item ends by being
// destroyed, in the order in which the items were added:
//
//   _shown.Add(Model().Close.Listen(On<&Gift::Close>(this)));
//   _shown.Listen(Model().Tab, [this](int tab) { Open(tab); });
//   _shown.Clear();   // neither is called any more
class CompositeDisposable {
 public:
  enum class Key : std::uint64_t {};

  CompositeDisposable() = default;
  CompositeDisposable(const CompositeDisposable&) = delete;
  CompositeDisposable& operator=(const CompositeDisposable&) = delete;
  ~CompositeDisposable() { Dispose(); }

  // The returned key is for Remove. After Dispose, a new item is destroyed at once.
  template <class T>
  Key Add(T item) {
    return Hold(std::make_shared<T>(std::move(item)));
  }
  // Calls `call` with each new value of a property, command or event, until the returned key is passed to Remove or
  // this collection is cleared.
  template <class Source, class Call>
  Key Listen(Source& source, Call call) {
    const auto listener = std::make_shared<Listener<Call>>(std::move(call));
    listener->Subscription = source.Listen(Framework::On(*listener));
    return Hold(listener);
  }
  // Returns false if the item was destroyed before.
  bool Remove(Key key);
  // New items can be added afterwards.
  void Clear();
  // Items that are added later are destroyed at once.
  void Dispose();

  std::size_t Count() const { return _items.size(); }
  bool IsDisposed() const { return _isDisposed; }

 private:
  template <class Call>
  struct Listener {
    explicit Listener(Call call) : Callable(std::make_shared<Call>(std::move(call))) {}
    void operator()(auto&&... values) {
      const std::shared_ptr<Call> running = Callable;  // keeps the function in memory, for it may end this listener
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
