#pragma once

#include <memory>
#include <optional>

#include "Engine/Objects/EntityCoroutine.h"
#include "Orvane.Framework/Fields/Fields.h"

// A component is a part of an object: it makes the object do something. Derived classes override the functions that
// they need:
//
// OnCreated    called once, as soon as the component is in a scene
// OnEnabled    called each time it becomes active: it is enabled, and so are its object and all parents of that
// OnStarted    called once, before the first Update or LateUpdate of an active component
// Update       called in every frame while it is active
// LateUpdate   called in every frame while it is active, after Update was called for all components
// OnDisabled   called each time it becomes inactive, also when it is destroyed
// OnPaused     called when the application is paused, and when it goes on
// OnQuit       called when the application ends
// OnRearranged called when its object itself was moved to another parent, or to another place among its siblings
// OnAnimated   called when an animation has changed its stored fields
// OnDestroyed  called once; what is destroyed at the same time can still be used
//
// If a whole tree of objects appears in a scene, OnCreated is called for all of its components before OnEnabled is
// called for the first one. Those of a parent come before those of its children. An error in one of these functions is
// logged, and everything else goes on. In a template, which is in no scene, none of them is ever called.
namespace Engine {

class Class;
class Object;

// A coroutine that StartRoutine has started.
class Routine {
 public:
  Routine() = default;
  explicit Routine(Framework::Awaiter<> routine) : _routine(std::move(routine)) {}

  // If the routine itself calls this, it ends at its next co_await.
  void Stop() const {
    if (_routine) Framework::Tasks::Stop(*_routine);
  }
  bool IsRunning() const { return _routine && !_routine->IsCompleted() && !_routine->IsAbandoned(); }
  // If the routine is stopped, whoever waits for its end never continues.
  const Framework::Awaiter<>& Ended() const { return _routine.value(); }

 private:
  std::optional<Framework::Awaiter<>> _routine;
};

class Component : public Entity {
 public:
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnStarted() {}
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  virtual void OnPaused(bool /*isPaused*/) {}
  virtual void OnQuit() {}
  virtual void OnRearranged() {}
  virtual void OnAnimated() {}

  Object& Owner() const { return *_owner; }
  const std::string& Name() const final;

  bool IsEnabled() const { return _isEnabled; }
  void SetEnabled(bool isEnabled);
  // True if the component is switched on and its object is active in a scene.
  bool IsActiveInScene() const { return _isActive; }

  // Starts a routine, such as StartRoutine(Blink()). A routine is a coroutine that belongs to this component. It is
  // stopped when the component is destroyed, or when the object becomes inactive. If only the component is switched
  // off, the routine goes on.
  //
  // If other coroutines wait for a routine that is stopped, they never continue. Coroutines for which the routine
  // itself was waiting go on.
  Routine StartRoutine(Framework::Awaiter<> routine);
  void StopAllRoutines() { _routines.reset(); }

  const Class& RuntimeClass() const { return *_class; }
  static void DeclareCommonFields(Framework::Fields<Component> fields);
  // A component class declares a DeclareFields of its own if it has stored fields (see Fields.h), and a DeclareMethods
  // if content may call its methods (see Methods.h).
  static constexpr Framework::Members<> DeclareFields;
  static void DeclareMethods();

 private:
  friend class Object;
  friend class World;
  friend void Destroy(Component& component);

  Object* _owner = nullptr;
  const Class* _class = nullptr;
  std::unique_ptr<Framework::Tasks> _routines;
  std::uint32_t _places[2] = {};  // its places in the lists for Update and LateUpdate, from 1 on; 0 if it isn't there
  bool _isEnabled = true;
  bool _isCreated = false;  // true between OnCreated and OnDestroyed
  bool _isActive = false;   // true between OnEnabled and OnDisabled
  bool _isStarted = false;  // true from OnStarted on
};

}  // namespace Engine
