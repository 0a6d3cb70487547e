#include "Engine/Scopes/LifetimeScope.h"

#include <vector>

namespace Engine {
namespace {

Ref<Scope> RootOfScenes;
std::vector<const LifetimeScope::ParentOverride*> ParentOverrides;

}  // namespace

LifetimeScope::ParentOverride::ParentOverride(Scope& parent) : _parent(parent) {
  ParentOverrides.push_back(this);
}

LifetimeScope::ParentOverride::~ParentOverride() {
  std::erase(ParentOverrides, this);
}

Scope* LifetimeScope::Root() {
  return RootOfScenes.Get();
}

void LifetimeScope::OnCreated() {
  const auto installer = [this](ScopeBuilder& builder) { Configure(builder); };
  if (!ParentOverrides.empty()) {
    // A parent that was disposed while the scene loaded has no use for the child.
    if (Scope* parent = ParentOverrides.back()->_parent.Get()) _scope = parent->CreateChild(Name(), installer);
  } else if (RootOfScenes) {
    _scope = RootOfScenes->CreateChild(Name(), installer);
  } else {
    _root = std::make_unique<Scope>(Name(), installer);
    RootOfScenes = _scope = *_root;
  }
}

void LifetimeScope::OnDestroyed() {
  if (_scope) _scope->Dispose();
  _root.reset();
}

}  // namespace Engine
