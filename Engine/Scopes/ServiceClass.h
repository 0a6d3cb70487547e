#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "Engine/Scopes/All.h"

// Makes classes into services, so that a Scope can build objects of them. This takes one line in the .cpp of the class:
//
//   const Engine::Services<DiceRollController, StepsController<PathState>> services;
//
// A table that lists the services of a scope can then contain the name of the class.
//
// The class must have exactly one public constructor. The types of its parameters say what the scope passes to it. T
// may be a class that is only declared:
//
//   T& or const T&   the service that is a T; the class can't be built if there is none
//   T*               the same, or null if there is none
//   All<T>           all services that are a T
//   Scope&           the scope that builds the class, from which it can get services later
namespace Engine {

class Scope;
class ScopeBuilder;

// The name by which a service is looked up. It is the name that the compiler gives to the class, so it is known even
// where the class is only declared.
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

// Stands for one parameter of a service's constructor, whose type isn't known here. The compiler converts the Argument
// to this type. The conversion gets the right service from the scope.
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

// Makes a T. The number of its constructor's parameters isn't known, so this function tries none, one, two and so on,
// until the compiler accepts it. An aggregate, which is a class without constructors, is made without any.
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

  std::string Name() const;  // such as "StepsController<PathState>"
  // Also true if both are the same class.
  bool IsDerivedFrom(const std::type_info& base) const;

  // Returns null if no .cpp has registered a service with this name.
  static const ServiceClass* Find(std::string_view name);
  static const ServiceClass* FindIgnoringCase(std::string_view name);
  static std::vector<const ServiceClass*> Registered();  // sorted by name
  static void Register(const ServiceClass& added);
};

template <class... T>
struct Services {
  Services() { (ServiceClass::Register(ServiceClass::Of<T>()), ...); }
};

// A name for several services. A table that lists the services of a scope can contain this name, like that of a single
// service. The function `install` then registers all of them:
//
//   const ServiceGroup presenters("Presenters", [](ScopeBuilder& builder) { ... }, &typeid(Presenter));
//
// This group consists of all classes that are derived from Presenter. The last argument, `covers`, says so. These
// classes then need no lines of their own in a table.
struct ServiceGroup {
  ServiceGroup(std::string_view name, void (*install)(ScopeBuilder&), const std::type_info* covers = nullptr);

  static const ServiceGroup* Find(std::string_view name);
  static std::vector<const ServiceGroup*> Registered();

  std::string_view Name;
  void (*Install)(ScopeBuilder&);
  const std::type_info* Covers;
};

// Returns the name of a class as it is written in the code, but without namespaces.
std::string ServiceName(ServiceKey key);

}  // namespace Engine
