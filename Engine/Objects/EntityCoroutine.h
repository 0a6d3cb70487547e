#pragma once

#include <concepts>
#include <coroutine>

#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Promises/Awaiter.h"

// Objects, components and data assets are entities, and may be destroyed while a coroutine waits. But if the coroutine
// is a member function of the entity, or has it as a parameter, the entity stays in memory until the coroutine ends. So
// the coroutine can check whether the entity was destroyed:
//
//   Awaiter<> Window::Open(Button& button) {
//     co_await Seconds(1);
//     if (IsDestroyed() || button.IsDestroyed()) co_return;
//     ...
namespace Engine {

template <class Argument>
concept EntityReference =
    std::is_reference_v<Argument> && std::convertible_to<std::remove_reference_t<Argument>*, const Entity*>;

// A coroutine that uses entities, and keeps them in memory until it ends. `Entities` says how many they are. The
// compiler uses this class for such coroutines because of the coroutine_traits at the end of this file.
template <class T, std::size_t Entities>
class EntityCoroutine : public Framework::Promises::CoroutinePromise<T> {
 public:
  template <class... Arguments>
  explicit EntityCoroutine(const Arguments&... arguments) {
    Link* free = _links;
    (LinkTo(arguments, free), ...);
  }

 private:
  // The coroutine's entry in the list of coroutines that use an entity. The entity stays in memory until its list is
  // empty. When the whole world is closed, OnAbandoned is called, which ends the coroutine.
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
