#pragma once

#include "Engine/Objects/Component.h"
#include "Engine/Scopes/Scope.h"

namespace Engine {

// A scope that is placed in a scene: it is built when its component is created, and disposed with it. The first one
// becomes the root, and those that come while it lives are its children, unless a ParentOverride says otherwise.
class LifetimeScope : public Component {
 public:
  // Names the parent of the scopes whose scenes open while it lives.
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

  // That of the first; null without one.
  static Scope* Root();
  // Null before it is built and once it is disposed.
  Scope* Container() const { return _scope.Get(); }

  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  virtual void Configure(ScopeBuilder& builder) = 0;

 private:
  std::unique_ptr<Scope> _root;
  Ref<Scope> _scope;
};

}  // namespace Engine
