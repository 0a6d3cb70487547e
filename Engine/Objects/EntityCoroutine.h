#pragma once

#include <concepts>
#include <coroutine>

#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Promises/Awaiter.h"

// A coroutine may go on after an object, component or data asset was destroyed that it is a member of, or was given by
// reference. It keeps each of them in memory until it has ended, so that it can see what has become of them:
//
//   Awaiter<> Window::Open(Button& button) {
//     co_await Seconds(1);
//     if (IsDestroyed() || button.IsDestroyed()) co_return;
//     ...
namespace Engine {

template <class Argument>
concept EntityReference =
    std::is_reference_v<Argument> && std::convertible_to<std::remove_reference_t<Argument>*, const Entity*>;

template <class T, std::size_t Entities>
class EntityCoroutine : public Framework::Promises::CoroutinePromise<T> {
 public:
  template <class... Arguments>
  explicit EntityCoroutine(const Arguments&... arguments) {
    Link* free = _links;
    (LinkTo(arguments, free), ...);
  }

 private:
  struct Link final : Framework::Promises::Waiter {
    Framework::Promises::Coroutine* Of = nullptr;

    void OnCompleted() override {}
    void OnAbandoned() override { Of->End(); }
  };

  template <class Argument>
  void LinkTo(const Argument& argument, Link*& free) {
    if constexpr (EntityReference<const Argument&>) {
      free->Of = this;
      static_cast<const Entity&>(argument).Coroutines().Add(*free++);
    }
  }

  Link _links[Entities];
};

}  // namespace Engine

template <class T, class... Arguments>
  requires(Engine::EntityReference<Arguments> || ...)
struct std::coroutine_traits<Framework::Awaiter<T>, Arguments...> {
  using promise_type = Engine::EntityCoroutine<T, (std::size_t{Engine::EntityReference<Arguments>} + ...)>;
};
