#pragma once

#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Classes/Methods.h"
#include "Engine/Log/Log.h"

// An event whose listeners stand in content, beside those that code adds:
//
//   fields("Clicked", &Button::Clicked);
//
//   { "Button": { "Clicked": [["#Door", "Open"], { "Target": "#Door", "Method": "PlayAudio", "Text": "creak" }] } }
//
// Those of the content are called first. A copy of the holder keeps them, pointing at its own inside, and no others.
namespace Engine {

struct AuthoredListener : MethodCall {
  Ref<Object> Target;

  static void DeclareFields(Framework::Fields<AuthoredListener> fields);
};

void Call(const std::vector<AuthoredListener>& listeners);

template <class... Args>
struct AuthoredEvent : Signal<Args...> {
  std::vector<AuthoredListener> Authored;

  void Raise(Args... args) const {
    if (!Authored.empty()) Call(Authored);
    Signal<Args...>::Raise(args...);
  }
};

}  // namespace Engine

namespace Framework {

// Stored like the list of its authored listeners.
template <class... Args>
struct FieldTypeOf<Engine::AuthoredEvent<Args...>> {
  using Event = Engine::AuthoredEvent<Args...>;
  static constexpr ListType Type{
      {FieldKind::List, sizeof(Event)},
      FieldTypeOf<Engine::AuthoredListener>::Type,
      [](const void* event) { return static_cast<const Event*>(event)->Authored.size(); },
      [](const void* event) -> const void* { return static_cast<const Event*>(event)->Authored.data(); },
      [](void* event, std::size_t count) -> void* {
        auto& authored = static_cast<Event*>(event)->Authored;
        authored.resize(count);
        return authored.data();
      }};
};

}  // namespace Framework
