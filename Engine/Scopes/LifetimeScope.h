#pragma once

#include "Engine/Objects/Component.h"
#include "Engine/Scopes/Scope.h"

namespace Engine {

// A component that brings a scope (see Scope.h) into a scene. The scope is built when the component is created, and
// disposed when it is destroyed. The first one becomes the root. All that are created while the root exists are its
// children, unless a ParentOverride names another parent.
class LifetimeScope : public Component {
 public:
  // As long as this object exists, the scopes of scenes that are opened become children of this parent.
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
