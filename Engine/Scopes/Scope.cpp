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
  void* Object = nullptr;
  bool IsBuilding = false;
};

// One thing that a registration can be asked for by.
struct Role {
  Registration* Of;
  const std::type_info* Type;
};

struct OwnedService {
  void* Object;
  void (*Delete)(void*);
  Service* AsService;
  IDisposable* AsDisposable;
};

// The constructors that are running, outermost first: the trail for an error.
std::vector<const std::type_info*> ServicesUnderConstruction;

std::string WhoAsks() {
  std::string trail;
  for (const std::type_info* type : ServicesUnderConstruction) {
    trail += (trail.empty() ? " Asked for by " : " > ") + ServiceName(type->name());
  }
  return trail.empty() ? trail : trail + ".";
}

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

  void Register(Registration added) {
    Registration& registration = Registrations.emplace_back(std::move(added));
    for (const std::type_info* type : SelfAndBases(*registration.Type)) {
      Roles[type->name()].push_back({&registration, type});
      if (registration.Kind == As::Itself) break;
    }
  }

  void Own(void* object, const std::type_info& type, void (*destroy)(void*)) {
    Owned.push_back({object, destroy, static_cast<Service*>(AsBase(object, type, typeid(Service))),
                     static_cast<IDisposable*>(AsBase(object, type, typeid(IDisposable)))});
  }

  std::span<const Role> RolesOf(ServiceKey key) const {
    const auto found = Roles.find(key);
    return found == Roles.end() ? std::span<const Role>() : found->second;
  }

  void* Get(const Role& role, Container& asker) {
    Registration& registration = *role.Of;
    void* object = registration.Object ? registration.Object : Build(registration, asker);
    if (void* cast = AsBase(object, *registration.Type, *role.Type)) return cast;
    throw Framework::InvalidOperationError(ServiceName(registration.Type->name()) + " is a " +
                                           ServiceName(role.Type->name()) + " twice over." + WhoAsks());
  }

  void* Build(Registration& registration, Container& asker) {
    const bool isTransient = registration.Kind == As::Transient;
    Container& owner = isTransient ? asker : *this;
    if (registration.IsBuilding || owner.IsFreeing) {
      throw Framework::InvalidOperationError(ServiceName(registration.Type->name()) +
                                             (owner.IsFreeing ? " is gone with its scope." : " needs itself.") +
                                             WhoAsks());
    }
    struct Building {
      bool& Flag;
      ~Building() { Flag = false; }
    } const building{registration.IsBuilding = true};
    void* object = ConstructService(*registration.Type, registration.Make, owner.Self);
    owner.Own(object, *registration.Type, registration.Delete);
    if (!isTransient) registration.Object = object;
    return object;
  }

  void Collect(ServiceKey key, Container& asker, std::vector<void*>& found) {
    if (Parent) Parent->_container->Collect(key, asker, found);
    for (const Role& role : RolesOf(key)) found.push_back(Get(role, asker));
  }

  template <class Hook>
  void Join(std::vector<Hook*>& hooks, Registration& registration) {
    for (const Role& role : RolesOf(KeyOf<Hook>())) {
      if (role.Of == &registration) hooks.push_back(static_cast<Hook*>(Get(role, *this)));
    }
  }

  void Install(const Installer& installer) {
    ScopeBuilder builder(Self);
    installer(builder);
    for (const auto& callback : std::exchange(BuiltCallbacks, {})) callback(Self);
    for (Registration& registration : Registrations) {
      if (registration.Kind == As::EntryPoint && !registration.Object) Build(registration, *this);
      Join(Startables, registration);
      Join(AsyncStartables, registration);
      Join(Tickables, registration);
      Join(LateTickables, registration);
      Join(PostLateTickables, registration);
    }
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
    } catch (...) {
      Report(std::current_exception());
    }
  }

  template <class Hook, class F>
  void Call(const std::vector<Hook*>& hooks, F call) const {
    for (Hook* hook : hooks) {
      if (Self.IsDestroyed()) return;
      Guarded([&] { std::invoke(call, *hook); });
    }
  }

  Framework::Awaiter<> Watch(Framework::Awaiter<> start) const {
    if (!start.IsCompleted()) co_await Framework::CancellableWait(start.Waiters());
    Guarded([&] { start.GetResult(); });
  }

  // The plain starts come first, so that whoever reports early errors has subscribed before there can be one.
  void StartOnce() {
    if (std::exchange(HasStarted, true)) return;
    Call(Startables, &IStartable::Start);
    Call(AsyncStartables,
         [this](IAsyncStartable& hook) { Starts.Start(Watch(hook.StartAsync(Cancellation.Token()))); });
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
      const std::unique_ptr<Scope> child = std::move(Children[i]);
      Children.erase(Children.begin() + static_cast<std::ptrdiff_t>(i));
    }
  }

  void Free() {
    FreeDisposedChildren();
    IsFreeing = true;
    Starts.Stop();
    // While every service is whole: the locals of a coroutine may use any of them to their end.
    for (std::size_t i = Owned.size(); i-- > 0;) {
      if (Owned[i].AsService) Owned[i].AsService->OwnCoroutines().Abandon();
    }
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
  std::deque<Registration> Registrations;
  std::unordered_map<std::string_view, std::vector<Role>> Roles;
  std::vector<OwnedService> Owned;  // in the order in which they were finished
  std::vector<std::unique_ptr<Scope>> Children;

  std::vector<std::function<void(Scope&)>> BuiltCallbacks;
  std::function<void(const std::exception_ptr&)> ExceptionHandler;
  std::vector<IStartable*> Startables;
  std::vector<IAsyncStartable*> AsyncStartables;
  std::vector<ITickable*> Tickables;
  std::vector<ILateTickable*> LateTickables;
  std::vector<IPostLateTickable*> PostLateTickables;

  Framework::CancellationSource Cancellation;
  Framework::Subscription Points[4];
  Framework::Tasks Starts;
  bool HasStarted = false;
  bool IsClosing = false;
  bool IsFreeing = false;
};

Scope::Scope(std::string name, Scope* parent)
    : _container(std::make_unique<Container>(*this, std::move(name), parent)) {
  using Framework::On;
  FrameLoop& frames = FrameLoop::Current();
  Container* container = _container.get();
  container->Points[0] = frames.At(FramePoint::Update).Listen(On<&Container::Tick>(container));
  container->Points[1] = frames.At(FramePoint::LateUpdate).Listen(On<&Container::LateTick>(container));
  container->Points[2] = frames.At(FramePoint::AfterLateUpdate).Listen(On<&Container::PostLateTick>(container));
  container->Points[3] = frames.At(FramePoint::Cleanup).Listen(On<&Container::FreeDisposedChildren>(container));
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
    child.Dispose();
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

void Scope::Dispose() {
  Container& container = *_container;
  if (std::exchange(container.IsClosing, true)) return;
  Closing.Raise();
  MarkDestroyed();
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

void* Scope::MakeAs(const ServiceClass& service, const std::type_info& base) {
  if (!service.IsDerivedFrom(base)) throw Framework::InvalidCastError();
  return Cast(ConstructService(service.Type, service.Make, *this), service, base);
}

void* Injection::TryResolve(Scope& scope, ServiceKey key) {
  if (std::string_view(key) == KeyOf<Scope>()) return &scope;
  for (Scope* at = &scope; at; at = at->Parent()) {
    const std::span<const Role> roles = at->_container->RolesOf(key);
    if (roles.empty()) continue;
    const auto exact =
        std::find_if(roles.rbegin(), roles.rend(), [](const Role& role) { return role.Type == role.Of->Type; });
    return at->_container->Get(exact == roles.rend() ? roles.back() : *exact, *scope._container);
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
  _scope._container->Register({&type, kind, {}, nullptr, instance});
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
