#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "Engine/Scopes/All.h"

// How a class becomes a service. It says one line in its own .cpp, and an installer's table names it:
//
//   const Engine::Services<DiceRollController, StepsController<PathState>> services;
//
// Its one public constructor takes any of these, and what it takes may be declared without being defined:
//
//   T& or const T&   the service that is a T; the scope can't build the class without one
//   T*               the same, or null where there is none
//   All<T>           every service that is a T
//   Scope&           the scope that builds it, to ask later
namespace Engine {

class Scope;
class ScopeBuilder;

// What a service is asked for by: the compiler's name of a class, which is known even where the class is only declared.
using ServiceKey = const char*;
template <class T>
ServiceKey KeyOf() {
  return typeid(std::remove_cv_t<T>*).name() + 1;  // without the "P" of the pointer
}

namespace Injection {

void* Resolve(Scope& scope, ServiceKey key);
void* TryResolve(Scope& scope, ServiceKey key);
std::vector<void*> ResolveAll(Scope& scope, ServiceKey key);

template <class T>
constexpr bool IsList = false;
template <class T>
constexpr bool IsList<All<T>> = true;

// Becomes whatever a constructor of Built asks for.
template <class Built>
struct Argument {
  Scope& From;

  template <class T>
    requires(std::is_class_v<T> && !IsList<std::remove_cv_t<T>> && !std::is_same_v<std::remove_cv_t<T>, Built>)
  operator T&() const {
    return *static_cast<T*>(Resolve(From, KeyOf<T>()));
  }
  template <class T>
    requires std::is_class_v<T>
  operator T*() const {
    return static_cast<T*>(TryResolve(From, KeyOf<T>()));
  }
  template <class T>
  operator All<T>() const {
    return All<T>(ResolveAll(From, KeyOf<T>()));
  }
};

template <class T, class... Arguments>
T* Construct(Scope& scope) {
  if constexpr (std::is_aggregate_v<T>) {
    return new T();
  } else if constexpr (__is_constructible(T, Arguments...) && !__is_constructible(T, Arguments..., Argument<T>)) {
    return new T(Arguments{scope}...);
  } else if constexpr (sizeof...(Arguments) < 40) {
    return Construct<T, Arguments..., Argument<T>>(scope);
  } else {
    static_assert(false,
                  "A service is not abstract, and has a public constructor that takes T&, T*, All<T> or Scope&.");
  }
}

}  // namespace Injection

// A class that a scope can build.
struct ServiceClass {
  const std::type_info& Type;
  void* (*Make)(Scope&);
  void (*Delete)(void*);

  template <class T>
  static const ServiceClass& Of() {
    static const ServiceClass found{typeid(T), [](Scope& scope) -> void* { return Injection::Construct<T>(scope); },
                                    [](void* service) { std::default_delete<T>()(static_cast<T*>(service)); }};
    return found;
  }

  // Without namespaces, those of its arguments included: "StepsController<PathState>".
  std::string Name() const;
  // A class counts as derived from itself.
  bool IsDerivedFrom(const std::type_info& base) const;

  // Of those that said so in their .cpp; null when there is none.
  static const ServiceClass* Find(std::string_view name);
  static const ServiceClass* FindIgnoringCase(std::string_view name);
  // By name.
  static std::vector<const ServiceClass*> Registered();
  static void Register(const ServiceClass& added);
};

template <class... T>
struct Services {
  Services() { (ServiceClass::Register(ServiceClass::Of<T>()), ...); }
};

// A name in an installer's table that stands for code: for services that content lists, or that need more than a
// constructor. The classes derived from `covers` count as named by that row.
//
//   const ServiceGroup presenters("Presenters", [](ScopeBuilder& builder) { ... }, &typeid(Presenter));
struct ServiceGroup {
  ServiceGroup(std::string_view name, void (*install)(ScopeBuilder&), const std::type_info* covers = nullptr);

  static const ServiceGroup* Find(std::string_view name);
  static std::vector<const ServiceGroup*> Registered();

  std::string_view Name;
  void (*Install)(ScopeBuilder&);
  const std::type_info* Covers;
};

// The name of the class behind a key, without namespaces.
std::string ServiceName(ServiceKey key);

}  // namespace Engine
