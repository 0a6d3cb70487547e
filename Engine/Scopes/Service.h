#pragma once

#include <concepts>
#include <coroutine>

#include "Engine/Objects/EntityCoroutine.h"
#include "Orvane.Framework/Promises/Cancellation.h"

// The base classes that a service of a scope can have. A service needs none of them, but each of them adds something.
//
// A coroutine that is a member function of a Service is stopped when the service is destroyed. So it may use `this`
// after each co_await, and can be started by Forget. All hooks are derived from Service: those in this file, and those
// of the game.
namespace Engine {

class Service {
 public:
  Service() = default;
  Service(const Service&) = delete;
  Service& operator=(const Service&) = delete;
  virtual ~Service() = default;

  // The coroutines that are stopped when this object is destroyed. A scope stops the coroutines of all its services
  // before it destroys the first service. If the object belongs to no scope, its coroutines are stopped only after the
  // members of the derived class have been destroyed. If local variables of a coroutine use these members in their
  // destructors, the derived class must call Abandon on this list in its own destructor.
  Framework::Promises::WaiterList& OwnCoroutines() const { return _ownCoroutines; }

 private:
  mutable Framework::Promises::WaiterList _ownCoroutines;
};

// The following five classes are hooks, which the scope calls. A service that has one of them is built together with
// the scope that registered it, and called by that scope alone, in the order of registration. Start and then StartAsync
// are called once, after the call that opened the scope has returned. The ticks are called in each frame until the
// scope is disposed.
class IStartable : public virtual Service {
 public:
  virtual void Start() = 0;
};
class IAsyncStartable : public virtual Service {
 public:
  // The token is cancelled when the scope is disposed.
  virtual Framework::Awaiter<> StartAsync(Framework::CancellationToken token) = 0;
};
class ITickable : public virtual Service {
 public:
  virtual void Tick() = 0;
};
class ILateTickable : public virtual Service {
 public:
  virtual void LateTick() = 0;
};
class IPostLateTickable : public virtual Service {
 public:
  virtual void PostLateTick() = 0;
};

// Dispose is called at once when the scope is disposed, even if the scope hasn't started yet. All other services are
// then still in memory. What can wait belongs into the destructor, which is called at the end of the frame.
class IDisposable : public virtual Service {
 public:
  virtual void Dispose() = 0;
};

// Makes a coroutine end with the service that it is a member of. The compiler uses it for each member function of a
// Service that returns an Awaiter, because of the coroutine_traits below. If the coroutine has parameters that are
// entities, it also ends with these (see EntityCoroutine.h).
template <class Promise, bool KeepsEntities>
class ServiceCoroutine : public Promise {
 public:
  template <class Self, class... Arguments>
  explicit ServiceCoroutine(const Self& self, const Arguments&... arguments)
    requires KeepsEntities
      : Promise(self, arguments...) {
    EndWith(self);
  }
  template <class Self, class... Arguments>
  explicit ServiceCoroutine(const Self& self, const Arguments&...)
    requires(!KeepsEntities)
  {
    EndWith(self);
  }

 private:
  // Stands in the service's list of coroutines, and ends the coroutine when the list is abandoned.
  struct Link final : Framework::Promises::Waiter {
    Framework::Promises::Coroutine* Of = nullptr;

    void OnCompleted() override {}
    void OnAbandoned() override { Of->End(); }
  };

  void EndWith(const Service& service) {
    _link.Of = this;
    service.OwnCoroutines().Add(_link);
  }

  Link _link;
};

}  // namespace Engine

template <class T, class Self, class... Arguments>
  requires std::convertible_to<Self*, const Engine::Service*>
struct std::coroutine_traits<Framework::Awaiter<T>, Self&, Arguments...> {
  static constexpr std::size_t Entities =
      (std::size_t{Engine::EntityReference<Self&>} + ... + std::size_t{Engine::EntityReference<Arguments>});
  using promise_type = Engine::ServiceCoroutine<
      std::conditional_t<Entities == 0, Framework::Promises::CoroutinePromise<T>, Engine::EntityCoroutine<T, Entities>>,
      Entities != 0>;
};
