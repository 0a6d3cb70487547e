#pragma once

#include <memory>

#include "Engine/Scopes/Service.h"

namespace Zendrik::Game {

// Refers to a service without keeping it alive: once the service is destroyed, the reference is empty. Use this in
// lists that may exist longer than the services in them.
template <class T>
class ServiceRef {
 public:
  ServiceRef() = default;
  ServiceRef(T& service) : _link(std::make_shared<Link>()) {
    _link->Target = &service;
    service.OwnCoroutines().Add(*_link);
  }

  T* Get() const { return _link ? _link->Target : nullptr; }
  T* operator->() const { return Get(); }
  explicit operator bool() const { return Get() != nullptr; }
  bool operator==(const ServiceRef& other) const { return Get() == other.Get(); }

 private:
  // The Link is put into the list of the service's coroutines. When the service is destroyed, OnAbandoned is called for
  // everything in this list.
  struct Link final : Framework::Promises::Waiter {
    T* Target = nullptr;

    void OnCompleted() override {}
    void OnAbandoned() override { Target = nullptr; }
  };

  std::shared_ptr<Link> _link;
};

// Waits for an operation of a service that may be destroyed meanwhile. An ordinary co_await would then wait forever.
Framework::Awaiter<> UntilOver(Framework::Awaiter<> operation);

}  // namespace Zendrik::Game
