#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Entity.h"
#include "Engine/Scopes/Service.h"
#include "Engine/Scopes/ServiceClass.h"

// A scope builds services when they are first asked for, keeps them, and ends them together. What it does not have, it
// asks its parent for.
//
//   Scope root("Root", [&](ScopeBuilder& builder) { builder.AddInstance(settings); builder.Add<Clock>(); });
//   Ref<Scope> board = root.CreateChild("Board", [](ScopeBuilder& builder) { builder.Add(BoardTable); });
//   board->Resolve<Dice>().Roll();
//   board->Dispose();
//
// A scope may be disposed in the middle of its own calls. From then on it reads as absent and calls no hook; its
// services stay in memory until the end of the frame, when they go, last built first.
namespace Engine {

// What a service can be asked for by, and when it is built. By its own class it can always be had.
enum class As {
  Bases,       // every public base too, and so its hooks are called
  Itself,      // nothing else: it is in no list, and whatever hooks it has are not called
  EntryPoint,  // as Bases, and it is built with the scope even if it has none of the container's hooks
  Transient,   // as Bases, but a new one for each who asks, kept by the scope that was asked
};

// A line of an installer's table: the name of a service or of a group of them.
struct ServiceRow {
  std::string_view Name;
  As Kind = As::Bases;
};

class ScopeBuilder {
 public:
  // Throws for a name that the program does not know.
  void Add(std::span<const ServiceRow> table);
  void Add(const ServiceClass& service, As kind = As::Bases);
  template <class T>
  void Add(As kind = As::Bases) {
    Add(ServiceClass::Of<T>(), kind);
  }
  // An object of somebody else's, which outlives the scope and is not disposed with it. It counts as a T, whatever more
  // it may be.
  template <class T>
  void AddInstance(T& instance, As kind = As::Bases) {
    AddInstance(const_cast<std::remove_cv_t<T>*>(std::addressof(instance)), typeid(T), kind, nullptr);
  }
  // The same for a component or an asset, which counts as whatever it is.
  void AddEntity(Entity& entity) { AddInstance(dynamic_cast<void*>(&entity), typeid(entity), As::Bases, nullptr); }
  // An object that the scope takes over.
  template <class T>
  T& AddOwned(std::unique_ptr<T> instance, As kind = As::Bases) {
    T* owned = instance.release();
    AddInstance(owned, typeid(T), kind, &Delete<T>);
    return *owned;
  }
  // For what a constructor alone can't make: a function from the scope to a std::unique_ptr<T>.
  template <class T, class F>
  void AddFactory(F make, As kind = As::Bases) {
    AddFactory([make](Scope& scope) -> void* { return std::unique_ptr<T>(make(scope)).release(); }, typeid(T), kind,
               &Delete<T>);
  }

  // Runs when everything is registered, before the entry points are built.
  void OnBuilt(std::function<void(Scope&)> callback);
  // Hears what escapes a hook, here and in the children that have no handler. Without any, it is logged.
  void OnException(std::function<void(const std::exception_ptr&)> handler);

  // Null for a root.
  Scope* Parent() const;

 private:
  friend class Scope;

  explicit ScopeBuilder(Scope& scope) : _scope(scope) {}
  template <class T>
  static void Delete(void* service) {
    std::default_delete<T>()(static_cast<T*>(service));
  }
  void AddInstance(void* instance, const std::type_info& type, As kind, void (*destroy)(void*));
  void AddFactory(std::function<void*(Scope&)> make, const std::type_info& type, As kind, void (*destroy)(void*));

  Scope& _scope;
};

class Scope final : public Entity {
 public:
  using Installer = std::function<void(ScopeBuilder&)>;

  // A root, which needs a frame loop. Both throw when an entry point can't be built, and then leave nothing behind.
  Scope(std::string name, const Installer& installer);
  Scope& CreateChild(std::string name, const Installer& installer);
  ~Scope() override;

  const std::string& Name() const override;
  Scope* Parent() const;

  // The scope's own before its ancestors'; within a scope, the one of exactly that class, else the last registered.
  template <class T>
  T& Resolve() {
    return *static_cast<T*>(Injection::Resolve(*this, KeyOf<T>()));
  }
  template <class T>
  T* TryResolve() {
    return static_cast<T*>(Injection::TryResolve(*this, KeyOf<T>()));
  }
  template <class T>
  All<T> ResolveAll() {
    return All<T>(Injection::ResolveAll(*this, KeyOf<T>()));
  }
  // The service of a class that is known only at run time, as its base.
  template <class Base>
  Base& Resolve(const ServiceClass& service) {
    return *static_cast<Base*>(Cast(Injection::Resolve(*this, service.Type.name()), service, typeid(Base)));
  }

  // A new object for the caller, whose constructor is given services. It need not be registered, and no hook is called.
  template <class T>
  std::unique_ptr<T> Make() {
    return std::unique_ptr<T>(Injection::Construct<T>(*this));
  }
  template <class Base>
  std::unique_ptr<Base> Make(const ServiceClass& service) {
    return std::unique_ptr<Base>(static_cast<Base*>(MakeAs(service, typeid(Base))));
  }

  // Cancelled when the scope is disposed.
  const Framework::CancellationToken& Token() const;
  // Raises Closing, cancels the token, disposes the children and then the services, both last first. Harmless when it
  // has been.
  void Dispose();
  // For whoever must act while the children still work.
  Signal<> Closing;

 private:
  friend class ScopeBuilder;
  friend void* Injection::TryResolve(Scope&, ServiceKey);
  friend void* Injection::Resolve(Scope&, ServiceKey);
  friend std::vector<void*> Injection::ResolveAll(Scope&, ServiceKey);
  struct Container;

  Scope(std::string name, Scope* parent);
  static void* Cast(void* object, const ServiceClass& service, const std::type_info& base);
  void* MakeAs(const ServiceClass& service, const std::type_info& base);

  std::unique_ptr<Container> _container;
};

}  // namespace Engine
