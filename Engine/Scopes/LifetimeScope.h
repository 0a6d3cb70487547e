#pragma once

#include "Engine/Objects/Component.h"
#include "Engine/Scopes/Scope.h"

namespace Engine {

// Opens a scope when this component is created, and disposes the scope when the component is destroyed. So a scene can
// bring services of its own (see Scope.h). The first LifetimeScope opens the root. As long as the root exists, later
// ones open their scopes as children of the root, or of the parent that a ParentOverride names.
class LifetimeScope : public Component {
 public:
  // While a ParentOverride exists, each new LifetimeScope opens its scope as a child of this parent, and not of the
  // root.
  class ParentOverride {
   public:
    explicit ParentOverride(Scope& parent);
    ~ParentOverride();
    ParentOverride(const ParentOverride&) = delete;
    ParentOverride& operator=(const ParentOverride&) = delete;

   private:
    friend class LifetimeScope;
    Ref<Scope> _parent;
  };

  // Returns the scope of the first LifetimeScope, or null if there is none.
  static Scope* Root();
  // Returns the scope, or null if it isn't built yet or is disposed already.
  Scope* Container() const { return _scope.Get(); }

  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  // Registers the services of the scope.
  virtual void Configure(ScopeBuilder& builder) = 0;

 private:
  std::unique_ptr<Scope> _root;  // the scope, if it is the root; other scopes belong to their parent
  Ref<Scope> _scope;
};

}  // namespace Engine
