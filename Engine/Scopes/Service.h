#pragma once

#include <concepts>
#include <coroutine>

#include "Engine/Objects/EntityCoroutine.h"
#include "Orvane.Framework/Promises/Cancellation.h"

// Base classes for the services of a scope. Any class can be a service, but a scope does more for those that are
// derived from one of these.
//
// A Service can have coroutines as member functions. They are stopped when the service is destroyed. So they can use
// `this` after each co_await, even if nobody waits for them. The other classes, such as ITickable, are hooks: they have
// functions that the scope calls. All hooks are derived from Service.
namespace Engine {

class Service {
 public:
  Service() = default;
  Service(const Service&) = delete;
  Service& operator=(const Service&) = delete;
  virtual ~Service() = default;

  // The running coroutines of this service. They are stopped when the service is destroyed.
  //
  // For a service that belongs to a scope, the scope does this in time. For any other, ~Service does it, when the
  // members of the derived class are already destroyed. If the coroutines still need these members, call
  // OwnCoroutines().Abandon() in the destructor of the derived class.
  Framework::Promises::WaiterList& OwnCoroutines() const { return _ownCoroutines; }

 private:
  mutable Framework::Promises::WaiterList _ownCoroutines;
};

// The following five classes are hooks: functions that a scope calls for its services. A service with a hook is built
// together with its scope, even if nobody asks for it. The scope calls its services in the order in which they were
// registered. Start and then StartAsync are called once, after the call that opened the scope has returned. The ticks
// are called in each frame until the scope is disposed.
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

// Dispose is called as soon as the scope is disposed, even if the scope hasn't started yet. All services of the scope
// still exist then. They are destroyed at the end of the frame, so what can wait until then can also be done in the
// destructor.
class IDisposable : public virtual Service {
 public:
  virtual void Dispose() = 0;
};

// A coroutine that is a member function of a service. It ends when this service is destroyed. The compiler uses this
// class for such coroutines because of the coroutine_traits at the end of this file. If the coroutine also uses
// entities, they stay in memory until it ends: see EntityCoroutine.h.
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
  // The coroutine's entry in the list of the service's coroutines. When the service is destroyed, OnAbandoned is
  // called, which ends the coroutine.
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
