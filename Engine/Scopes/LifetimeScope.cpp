#include "Engine/Scopes/LifetimeScope.h"

#include <vector>

namespace Engine {
namespace {

Ref<Scope> RootOfScenes;                                            // the scope of the first LifetimeScope
std::vector<const LifetimeScope::ParentOverride*> ParentOverrides;  // those that exist now; the last one counts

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

// RootOfScenes is the scope of the first LifetimeScope.
void LifetimeScope::OnCreated() {
  const auto installer = [this](ScopeBuilder& builder) { Configure(builder); };
  if (!ParentOverrides.empty()) {
    // The parent may have been disposed while the scene was loading.
    Scope* const parent = ParentOverrides.back()->_parent.Get();
    if (parent) _scope = parent->CreateChild(Name(), installer);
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
