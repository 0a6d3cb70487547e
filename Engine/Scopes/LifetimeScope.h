#pragma once

#include "Engine/Objects/Component.h"
#include "Engine/Scopes/Scope.h"

namespace Engine {

// Gives a scene services of its own. For this, it opens a scope (see Scope.h) when the component is created, and
// disposes the scope when the component is destroyed.
//
// The scope of the first LifetimeScope is the root. All later ones are its children, so their services can use those of
// the root. A ParentOverride can name another parent.
class LifetimeScope : public Component {
 public:
  // While a ParentOverride exists, new LifetimeScopes open their scopes inside `parent` instead of the root. For
  // example, the scene of a chance card is loaded with the board's scope as its `parent`, so that its services can use
  // those of the board.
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

  // The scope of the first LifetimeScope, or null if there is none.
  static Scope* Root();
  // Null if the scope isn't built yet or is disposed already.
  Scope* Container() const { return _scope.Get(); }

  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  // Derived classes say here which services the scope has: builder.Add<Clock>().
  virtual void Configure(ScopeBuilder& builder) = 0;

 private:
  std::unique_ptr<Scope> _root;  // the scope, if it is the root; other scopes belong to their parent
  Ref<Scope> _scope;
};

}  // namespace Engine
