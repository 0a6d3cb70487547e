#include "Engine/Classes/Methods.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Classes/AuthoredEvent.h"
#include "Engine/Objects/Object.h"

namespace Engine {

// In content, a call is written as {"Method": "SetActive", "Flag": true}.
void MethodCall::DeclareFields(Framework::Fields<MethodCall> fields) {
  fields("Method", &MethodCall::Method);
  fields("Number", &MethodCall::Number);
  fields("Flag", &MethodCall::Flag);
  fields("Text", &MethodCall::Text);
  fields("Asset", &MethodCall::Asset);
}

void AuthoredListener::DeclareFields(Framework::Fields<AuthoredListener> fields) {
  fields("Target", &AuthoredListener::Target);
  MethodCall::DeclareFields(fields);
}

void Call(Object& target, const MethodCall& call) {
  if (call.Method == "SetActive") return target.SetActive(call.Flag);

  // Several components may offer the method. All of them are called, even if one throws an error.
  bool isOffered = false;
  for (Component* component : target.FindAll<Component>()) {
    const auto& methods = component->RuntimeClass().CallableMethods();
    const auto method = std::ranges::find(methods, call.Method, &Method::Name);
    if (method == methods.end()) continue;
    isOffered = true;
    Guard([&] { method->Call(*component, call); }, component);
  }
  if (!isOffered) Log::Error(fmt::format("{} has no method \"{}\".", ToText(target), call.Method), &target);
}

void Call(const std::vector<AuthoredListener>& listeners) {
  // The list is copied, because one of the listeners may destroy the component that has it.
  for (const AuthoredListener& listener : std::vector(listeners)) {
    if (listener.Target) Call(*listener.Target, listener);
  }
}

}  // namespace Engine
