#pragma once

#include <concepts>
#include <coroutine>

#include "Engine/Objects/EntityCoroutine.h"
#include "Orvane.Framework/Promises/Cancellation.h"

// What a service may be beyond a plain class.
//
// The coroutines that are members of a Service end with it, so they may use "this" after any wait, and may be started
// with Forget. Every hook below, and every hook of the game, is a Service.
namespace Engine {

class Service {
 public:
  Service() = default;
  Service(const Service&) = delete;
  Service& operator=(const Service&) = delete;
  virtual ~Service() = default;

  // A scope ends them before it destroys any service. Elsewhere they end after the members of the derived class, whose
  // destructor abandons them itself if their locals use those.
  Framework::Promises::WaiterList& OwnCoroutines() const { return _ownCoroutines; }

 private:
  mutable Framework::Promises::WaiterList _ownCoroutines;
};

// The container's own hooks. Who has one of these five is built with the scope that registered it, and is called by
// that scope alone, in the order of registration: Start and then StartAsync once, after the call that opened the scope
// has returned, and the ticks in every frame until the scope is disposed.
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

// For what must end in the very call that disposes the scope, while every other service is still in memory. The rest
// is left to the destructor, which runs at the end of that frame. It is called whether the scope has started or not.
class IDisposable : public virtual Service {
 public:
  virtual void Dispose() = 0;
};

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
