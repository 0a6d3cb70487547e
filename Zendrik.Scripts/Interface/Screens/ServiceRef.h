#pragma once

#include <memory>

#include "Engine/Scopes/Service.h"

namespace Zendrik::Game {

// Points to a service, as every screen is one, and reads as absent once that has ended. For the lists in which a
// service of a short scope may stand.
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
  struct Link final : Framework::Promises::Waiter {
    T* Target = nullptr;

    void OnCompleted() override {}
    void OnAbandoned() override { Target = nullptr; }
  };

  std::shared_ptr<Link> _link;
};

// For the same reason, an operation of such a service is waited for with this: it also resumes when the operation has
// ended with its owner. It looks once in each frame, and throws what the operation has thrown.
Framework::Awaiter<> UntilOver(Framework::Awaiter<> operation);

}  // namespace Zendrik::Game
