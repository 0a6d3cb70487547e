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

// A scope builds services, such as a Clock or Dice, and gives them to those who need them. Each service is built when
// it is first asked for, and then kept until the scope is disposed. If a scope has no service of the wanted class, it
// asks its parent.
//
//   Scope root("Root", [&](ScopeBuilder& builder) { builder.AddInstance(settings); builder.Add<Clock>(); });
//   Ref<Scope> board = root.CreateChild("Board", [](ScopeBuilder& builder) { builder.Add(BoardTable); });
//   board->Resolve<Dice>().Roll();
//   board->Dispose();
//
// A service may dispose its own scope. The scope then calls no more hooks, and a Ref to it is empty. But its services
// stay in memory until the end of the frame, so that a function that is still running can return safely. They are then
// destroyed in the reverse order of building.
namespace Engine {

// Says by which classes a service can be asked for, in addition to its own class, and when the service is built.
enum class As {
  Bases,       // by all its public bases; the scope also calls its hooks, such as Tick (see Service.h)
  Itself,      // by no other class; the scope doesn't call its hooks
  EntryPoint,  // like Bases, but the service is built together with the scope, even if nobody asks for it
  // Like Bases, but everybody who asks for the service gets a new one. It is destroyed together with the scope that was
  // asked.
  Transient,
};

// A line in a table of services. It names a service (see ServiceClass.h) or a group of them.
struct ServiceRow {
  std::string_view Name;
  As Kind = As::Bases;
};

// After builder.Add<Clock>(), the scope can build a Clock.
class ScopeBuilder {
 public:
  // Throws a KeyNotFoundError if the program has no service with one of the names.
  void Add(std::span<const ServiceRow> table);
  void Add(const ServiceClass& service, As kind = As::Bases);
  template <class T>
  void Add(As kind = As::Bases) {
    Add(ServiceClass::Of<T>(), kind);
  }
  // The object must exist longer than the scope, which doesn't own it. It can be asked for as a T, or as a base of T.
  template <class T>
  void AddInstance(T& instance, As kind = As::Bases) {
    AddInstance(const_cast<std::remove_cv_t<T>*>(std::addressof(instance)), typeid(T), kind, nullptr);
  }
  // Registers a component or an asset. Other services can ask for it by its own class, and by all bases of this class.
  void AddEntity(Entity& entity) { AddInstance(dynamic_cast<void*>(&entity), typeid(entity), As::Bases, nullptr); }
  template <class T>
  T& AddOwned(std::unique_ptr<T> instance, As kind = As::Bases) {
    T* owned = instance.release();
    AddInstance(owned, typeid(T), kind, &Delete<T>);
    return *owned;
  }
  // For services that need more than a constructor. The function gets the scope, and returns a std::unique_ptr<T>.
  template <class T, class F>
  void AddFactory(F make, As kind = As::Bases) {
    AddFactory([make](Scope& scope) -> void* { return std::unique_ptr<T>(make(scope)).release(); }, typeid(T), kind,
               &Delete<T>);
  }

  // Calls this function when all services are registered. After that, the scope builds those services that it needs
  // from the beginning, such as each EntryPoint.
  void OnBuilt(std::function<void(Scope&)> callback);
  // Sets a function that gets the errors of this scope, such as those that the Start or the Tick of a service throws.
  // It also gets the errors of child scopes that have no such function of their own. If neither a scope nor any of its
  // parents has one, the errors are logged.
  void OnException(std::function<void(const std::exception_ptr&)> handler);

  Scope* Parent() const;  // null if the scope is a root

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

  // Opens a scope without a parent. The installer registers the services of the scope. A FrameLoop must exist already,
  // because it calls the scope in each frame. If the scope can't be opened, because a service fails in its constructor
  // for example, the error is thrown. CreateChild opens a scope inside this one in the same way.
  Scope(std::string name, const Installer& installer);
  Scope& CreateChild(std::string name, const Installer& installer);
  ~Scope() override;

  const std::string& Name() const override;
  Scope* Parent() const;

  // Returns the service that is a T. Searches this scope first, and then its parents, until a scope has one. Throws a
  // KeyNotFoundError if there is none, while TryResolve returns null.
  //
  // If the scope has several, a service of exactly the class T is preferred to those of derived classes. If that still
  // leaves several, the one that was registered last is returned.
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
  // Returns the service of a class that is known only at run time, as a reference to its base class `Base`.
  template <class Base>
  Base& Resolve(const ServiceClass& service) {
    return *static_cast<Base*>(Cast(Injection::Resolve(*this, service.Type.name()), service, typeid(Base)));
  }

  // Makes a T that belongs to the caller. The constructor of T gets services, like that of a service. T need not be
  // registered, and the scope calls none of its hooks.
  template <class T>
  std::unique_ptr<T> Make() {
    return std::unique_ptr<T>(Injection::Construct<T>(*this));
  }
  template <class Base>
  std::unique_ptr<Base> Make(const ServiceClass& service) {
    return std::unique_ptr<Base>(static_cast<Base*>(MakeAs(service, typeid(Base))));
  }

  // Returns a token that is cancelled when the scope is disposed.
  const Framework::CancellationToken& Token() const;
  // Ends the scope: raises Closing, cancels the token, and disposes first the children and then the services. The
  // newest child and the newest service come first. Does nothing if the scope is disposed already.
  void Dispose();
  // Raised at the beginning of Dispose, when the children still work.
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
