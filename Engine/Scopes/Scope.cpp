#include "Engine/Scopes/Scope.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Scopes/Bases.h"

namespace Engine {
namespace {

struct Registration {
  const std::type_info* Type;
  As Kind;
  std::function<void*(Scope&)> Make;
  void (*Delete)(void*);
  void* Object = nullptr;   // null until it is built, and always for a transient service
  bool IsBuilding = false;  // its constructor is running
};

// One of the classes by which a service can be asked for: its own class, or one of its bases.
struct Role {
  Registration* Of;
  const std::type_info* Type;
};

struct OwnedService {
  void* Object;
  void (*Delete)(void*);
  Service* AsService;  // null if the object isn't a Service
  IDisposable* AsDisposable;
};

// The services whose constructors are running. Each of them, except the first, was asked for by the constructor of the
// one before it.
std::vector<const std::type_info*> ServicesUnderConstruction;

// Returns the end of an error message, such as " Asked for by Board > Dice."
std::string WhoAsks() {
  std::string trail;
  for (const std::type_info* type : ServicesUnderConstruction) {
    trail += (trail.empty() ? " Asked for by " : " > ") + ServiceName(type->name());
  }
  return trail.empty() ? trail : trail + ".";
}

[[noreturn]] void FailToBuild(const std::type_info& type, std::string_view reason) {
  throw Framework::InvalidOperationError(ServiceName(type.name()).append(reason) + WhoAsks());
}

// While the constructor runs, the service is in ServicesUnderConstruction, so that WhoAsks can name it.
void* ConstructService(const std::type_info& type, const std::function<void*(Scope&)>& make, Scope& scope) {
  struct Trail {
    ~Trail() { ServicesUnderConstruction.pop_back(); }
  };
  ServicesUnderConstruction.push_back(&type);
  const Trail trail;
  return make(scope);
}

}  // namespace

struct Scope::Container {
  Container(Scope& self, std::string name, Scope* parent) : Self(self), Name(std::move(name)), Parent(parent) {}

  // A service can be asked for by its own class and by all its bases.
  void Register(Registration added) {
    Registration& registration = Registrations.emplace_back(std::move(added));
    for (const std::type_info* type : SelfAndBases(*registration.Type)) {
      Roles[type->name()].push_back({&registration, type});
      if (registration.Kind == As::Itself) break;  // its own class comes first, and the bases are left out
    }
  }

  void Own(void* object, const std::type_info& type, void (*destroy)(void*)) {
    Owned.push_back({.Object = object,
                     .Delete = destroy,
                     .AsService = static_cast<Service*>(AsBase(object, type, typeid(Service))),
                     .AsDisposable = static_cast<IDisposable*>(AsBase(object, type, typeid(IDisposable)))});
  }

  // Returns all services of this scope that can be asked for by this class.
  std::span<const Role> RolesOf(ServiceKey key) const {
    const auto found = Roles.find(key);
    return found == Roles.end() ? std::span<const Role>() : found->second;
  }

  // The service was asked for by the class `role.Type`, so the pointer is converted to this class. `asker` is the scope
  // that was asked: this one, or a scope inside it that has no such service.
  void* Get(const Role& role, Container& asker) {
    Registration& registration = *role.Of;
    void* const object = registration.Object ? registration.Object : Build(registration, asker);
    if (void* cast = AsBase(object, *registration.Type, *role.Type)) return cast;
    FailToBuild(*registration.Type, " has the base " + ServiceName(role.Type->name()) + " twice.");
  }

  // If the service is Transient, everybody who asks for it gets a new one, which belongs to the scope that was asked
  // (`asker`).
  void* Build(Registration& registration, Container& asker) {
    const bool isTransient = registration.Kind == As::Transient;
    Container& owner = isTransient ? asker : *this;
    if (owner.IsFreeing) FailToBuild(*registration.Type, " was destroyed together with its scope.");
    if (registration.IsBuilding) FailToBuild(*registration.Type, " needs itself.");

    // IsBuilding is true while the constructor runs. If the constructor asks for its own service, this function is
    // called again, and the check above throws an error.
    struct Building {
      bool& Flag;
      ~Building() { Flag = false; }
    } const building{registration.IsBuilding = true};

    void* const object = ConstructService(*registration.Type, registration.Make, owner.Self);
    owner.Own(object, *registration.Type, registration.Delete);
    if (!isTransient) registration.Object = object;
    return object;
  }

  void Collect(ServiceKey key, Container& asker, std::vector<void*>& found) {
    if (Parent) Parent->_container->Collect(key, asker, found);
    for (const Role& role : RolesOf(key)) found.push_back(Get(role, asker));
  }

  // Adds the service to `hooks` if it has this hook, such as ITickable.
  template <class Hook>
  void AddHook(std::vector<Hook*>& hooks, Registration& registration) {
    for (const Role& role : RolesOf(KeyOf<Hook>())) {
      if (role.Of == &registration) hooks.push_back(static_cast<Hook*>(Get(role, *this)));
    }
  }

  // Lets the installer register its services, and builds those that must exist from the beginning: each EntryPoint, and
  // those with a hook, such as Tick, which is called in each frame.
  void Install(const Installer& installer) {
    ScopeBuilder builder(Self);
    installer(builder);
    // All services are registered now, and those who have passed a function to OnBuilt are told. This comes first,
    // because they may give a service the data that the others need.
    CallBuiltCallbacks();
    for (Registration& registration : Registrations) {
      if (registration.Kind == As::EntryPoint && !registration.Object) Build(registration, *this);
      // If the service has such a hook, but isn't built yet, AddHook builds it.
      AddHook(Startables, registration);
      AddHook(AsyncStartables, registration);
      AddHook(Tickables, registration);
      AddHook(LateTickables, registration);
      AddHook(PostLateTickables, registration);
    }
  }
  void CallBuiltCallbacks() {
    const std::vector<std::function<void(Scope&)>> callbacks = std::exchange(BuiltCallbacks, {});
    for (const auto& callback : callbacks) callback(Self);
  }

  void Report(const std::exception_ptr& error) const {
    if (ExceptionHandler) return Guard([&] { ExceptionHandler(error); });
    if (Parent) return Parent->_container->Report(error);
    Log::Exception(error);
  }

  template <class F>
  void Guarded(F call) const {
    try {
      call();
    } catch (const Framework::CancelledError&) {
      // Something was stopped early, which is no mistake.
    } catch (...) {
      Report(std::current_exception());
    }
  }

  template <class Hook, class F>
  void Call(const std::vector<Hook*>& hooks, F call) const {
    for (Hook* hook : hooks) {
      if (Self.IsDestroyed()) return;  // the service before this one has disposed the scope
      Guarded([&] { std::invoke(call, *hook); });
    }
  }

  // Waits until a StartAsync has ended, and reports its error if it has failed.
  Framework::Awaiter<> Watch(Framework::Awaiter<> start) const {
    if (!start.IsCompleted()) co_await Framework::CancellableWait(start.Waiters());
    Guarded([&] { start.GetResult(); });
  }

  // In its Start, a service can begin to listen for errors, before any StartAsync can fail.
  void StartOnce() {
    if (HasStarted) return;
    HasStarted = true;
    Call(Startables, &IStartable::Start);
    Call(AsyncStartables,
         [this](IAsyncStartable& hook) { RunningStarts.Start(Watch(hook.StartAsync(Cancellation.Token()))); });
  }
  void Tick() {
    StartOnce();
    Call(Tickables, &ITickable::Tick);
  }
  void LateTick() {
    StartOnce();
    Call(LateTickables, &ILateTickable::LateTick);
  }
  void PostLateTick() {
    StartOnce();
    Call(PostLateTickables, &IPostLateTickable::PostLateTick);
  }

  void FreeDisposedChildren() {
    for (std::size_t i = Children.size(); i-- > 0;) {
      if (!Children[i]->IsDestroyed()) continue;
      // The child leaves the list before it is destroyed, because the destructors of its services may add others at the
      // end. Only this function removes any, so `i` stays valid.
      const std::unique_ptr<Scope> child = std::move(Children[i]);
      Children.erase(Children.begin() + static_cast<std::ptrdiff_t>(i));
    }
  }

  // Destroys all that belongs to the scope, after Dispose.
  void Free() {
    FreeDisposedChildren();  // these are all, because Dispose has disposed them too
    IsFreeing = true;
    RunningStarts.Stop();

    // Stops all coroutines before the first service is destroyed, because the destructors of their local variables may
    // use any service.
    for (std::size_t i = Owned.size(); i-- > 0;) {
      if (Owned[i].AsService) Owned[i].AsService->OwnCoroutines().Abandon();
    }

    // A service may use those that were built before it, so the last one is destroyed first. Its registration then
    // forgets it, so that nobody gets a service that was destroyed.
    for (; !Owned.empty(); Owned.pop_back()) {
      const OwnedService last = Owned.back();
      last.Delete(last.Object);
      for (Registration& registration : Registrations) {
        if (registration.Object == last.Object) registration.Object = nullptr;
      }
    }
  }

  Scope& Self;
  std::string Name;
  Scope* Parent;
  std::deque<Registration> Registrations;  // in their order; a deque never moves them, so the roles can point to them
  std::unordered_map<std::string_view, std::vector<Role>> Roles;  // by ServiceKey
  std::vector<OwnedService> Owned;                                // in the order in which they were built
  std::vector<std::unique_ptr<Scope>> Children;

  std::vector<std::function<void(Scope&)>> BuiltCallbacks;
  std::function<void(const std::exception_ptr&)> ExceptionHandler;
  std::vector<IStartable*> Startables;
  std::vector<IAsyncStartable*> AsyncStartables;
  std::vector<ITickable*> Tickables;
  std::vector<ILateTickable*> LateTickables;
  std::vector<IPostLateTickable*> PostLateTickables;

  Framework::CancellationSource Cancellation;
  Framework::Subscription FrameHooks[4];
  Framework::Tasks RunningStarts;  // each StartAsync that has not ended
  bool HasStarted = false;
  bool IsClosing = false;  // Dispose was called
  bool IsFreeing = false;  // the services are being destroyed
};

// A scope builds services, such as a Clock, and keeps them in its container. Some of them have functions such as Tick,
// which the container calls in each frame.
Scope::Scope(std::string name, Scope* parent)
    : _container(std::make_unique<Container>(*this, std::move(name), parent)) {
  using Framework::On;
  FrameLoop& frames = FrameLoop::Current();
  Container* container = _container.get();
  container->FrameHooks[0] = frames.At(FramePoint::Update).Listen(On<&Container::Tick>(container));
  container->FrameHooks[1] = frames.At(FramePoint::LateUpdate).Listen(On<&Container::LateTick>(container));
  container->FrameHooks[2] = frames.At(FramePoint::AfterLateUpdate).Listen(On<&Container::PostLateTick>(container));
  container->FrameHooks[3] = frames.At(FramePoint::Cleanup).Listen(On<&Container::FreeDisposedChildren>(container));
}

Scope::Scope(std::string name, const Installer& installer) : Scope(std::move(name), static_cast<Scope*>(nullptr)) {
  _container->Install(installer);
}

Scope& Scope::CreateChild(std::string name, const Installer& installer) {
  if (IsDestroyed()) {
    throw Framework::InvalidOperationError("The scope " + name + " can't open below " + Name() +
                                           ", which is disposed.");
  }
  Scope& child = *_container->Children.emplace_back(new Scope(std::move(name), this));
  try {
    child._container->Install(installer);
  } catch (...) {
    child.Dispose();  // the half-finished child is destroyed at the end of the frame
    throw;
  }
  return child;
}

Scope::~Scope() {
  Dispose();
  _container->Free();
}

const std::string& Scope::Name() const {
  return _container->Name;
}
Scope* Scope::Parent() const {
  return _container->Parent;
}
const Framework::CancellationToken& Scope::Token() const {
  return _container->Cancellation.Token();
}

// The services stay in memory until the end of the frame, because one of them may have called this function.
void Scope::Dispose() {
  Container& container = *_container;
  if (container.IsClosing) return;
  container.IsClosing = true;  // first of all, because those who are told below may call Dispose again

  Closing.Raise();
  MarkDestroyed();  // from here on, no hook is called, and a Ref to the scope is empty
  container.Guarded([&] { container.Cancellation.Cancel(); });
  for (std::size_t i = container.Children.size(); i-- > 0;) container.Children[i]->Dispose();
  for (std::size_t i = container.Owned.size(); i-- > 0;) {
    if (IDisposable* service = container.Owned[i].AsDisposable) container.Guarded([&] { service->Dispose(); });
  }
}

void* Scope::Cast(void* object, const ServiceClass& service, const std::type_info& base) {
  if (void* cast = AsBase(object, service.Type, base)) return cast;
  throw Framework::InvalidCastError();
}

// The class is known only at run time. The object belongs to the caller.
void* Scope::MakeAs(const ServiceClass& service, const std::type_info& base) {
  if (!service.IsDerivedFrom(base)) throw Framework::InvalidCastError();  // before the object is made, or it would leak
  return Cast(ConstructService(service.Type, service.Make, *this), service, base);
}

void* Injection::TryResolve(Scope& scope, ServiceKey key) {
  if (std::string_view(key) == KeyOf<Scope>()) return &scope;

  for (Scope* at = &scope; at; at = at->Parent()) {
    // These are the services of this scope that can be asked for by the wanted class.
    const std::span<const Role> roles = at->_container->RolesOf(key);
    if (roles.empty()) continue;

    // Takes the last service of exactly the wanted class. If there are only services of derived classes, takes the last
    // of these. role.Type is the wanted class, and role.Of->Type that of the service.
    const auto isExact = [](const Role& role) { return role.Type == role.Of->Type; };
    const auto exact = std::find_if(roles.rbegin(), roles.rend(), isExact);
    const Role& role = exact == roles.rend() ? roles.back() : *exact;
    return at->_container->Get(role, *scope._container);  // if it is built for this call alone, `scope` will own it
  }
  return nullptr;
}

void* Injection::Resolve(Scope& scope, ServiceKey key) {
  if (void* found = TryResolve(scope, key)) return found;
  throw Framework::KeyNotFoundError("The scope " + scope.Name() + " has no " + ServiceName(key) + "." + WhoAsks());
}

std::vector<void*> Injection::ResolveAll(Scope& scope, ServiceKey key) {
  std::vector<void*> found;
  scope._container->Collect(key, *scope._container, found);
  return found;
}

void ScopeBuilder::Add(std::span<const ServiceRow> table) {
  for (const ServiceRow& row : table) {
    if (const ServiceClass* service = ServiceClass::Find(row.Name)) {
      Add(*service, row.Kind);
    } else if (const ServiceGroup* group = ServiceGroup::Find(row.Name)) {
      group->Install(*this);
    } else {
      throw Framework::KeyNotFoundError("No service is called " + std::string(row.Name) + ".");
    }
  }
}

void ScopeBuilder::Add(const ServiceClass& service, As kind) {
  AddFactory(service.Make, service.Type, kind, service.Delete);
}

void ScopeBuilder::AddInstance(void* instance, const std::type_info& type, As kind, void (*destroy)(void*)) {
  _scope._container->Register({.Type = &type, .Kind = kind, .Make = {}, .Delete = nullptr, .Object = instance});
  if (destroy) _scope._container->Own(instance, type, destroy);
}

void ScopeBuilder::AddFactory(std::function<void*(Scope&)> make, const std::type_info& type, As kind,
                              void (*destroy)(void*)) {
  _scope._container->Register({&type, kind, std::move(make), destroy});
}

void ScopeBuilder::OnBuilt(std::function<void(Scope&)> callback) {
  _scope._container->BuiltCallbacks.push_back(std::move(callback));
}

void ScopeBuilder::OnException(std::function<void(const std::exception_ptr&)> handler) {
  _scope._container->ExceptionHandler = std::move(handler);
}

Scope* ScopeBuilder::Parent() const {
  return _scope.Parent();
}

}  // namespace Engine
