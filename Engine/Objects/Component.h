#pragma once

#include <memory>
#include <optional>

#include "Engine/Objects/EntityCoroutine.h"
#include "Orvane.Framework/Fields/Fields.h"

// A part of an object: what the object does and what it can be asked for. Derived classes override the hooks they need.
//
// OnCreated    once, inside the call that makes the object or adds the component
// OnEnabled    each time it becomes active: enabled itself, and its object active in the scene
// OnStarted    once, before the first update pass that finds it active
// Update       every frame while active
// LateUpdate   the same, after every Update of the frame
// OnDisabled   each time it is no longer active, destruction included
// OnPaused     when the application is paused and when it goes on; OnQuit when it ends
// OnRearranged when its object has got another parent, or another place among its siblings
// OnAnimated   after a clip has written to its stored fields
// OnDestroyed  once; whatever is destroyed together is still in memory
//
// For a whole tree each hook runs for every component before the next hook does, parents first. An error in a hook is
// reported by the world and stops nothing else. In a template, which is in no scene, no hook ever runs.
namespace Engine {

class Class;
class Object;

// A routine that was started.
class Routine {
 public:
  Routine() = default;
  explicit Routine(Framework::Awaiter<> routine) : _routine(std::move(routine)) {}

  // Ends it at once, or at its next wait when it is running; harmless when it is over.
  void Stop() const {
    if (_routine) Framework::Tasks::Stop(*_routine);
  }
  // False as well when none was started.
  bool IsRunning() const { return _routine && !_routine->IsCompleted() && !_routine->IsAbandoned(); }
  // Completes at the end of a routine that was not stopped.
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

  // The component's own switch.
  bool IsEnabled() const { return _isEnabled; }
  void SetEnabled(bool isEnabled);
  // Enabled, and its object active in the scene.
  bool IsActiveInScene() const { return _isActive; }

  // Routines are coroutines that go with the object: StartRoutine(Blink()). When the object is no longer active in the
  // scene, or the component is destroyed, they are stopped, and whoever waits for one never resumes. Switching off only
  // the component lets them go on. What a routine waits for is stopped with it only if it is one itself.
  Routine StartRoutine(Framework::Awaiter<> routine);
  void StopAllRoutines() { _routines.reset(); }

  const Class& RuntimeClass() const { return *_class; }
  static void DeclareCommonFields(Framework::Fields<Component> fields);
  // A class that has stored fields, or methods that content may call, declares them in place of these; see Fields.h and
  // Methods.h.
  static constexpr Framework::Members<> DeclareFields;
  static void DeclareMethods();

 private:
  friend class Object;
  friend class World;
  friend void Destroy(Component& component);

  Object* _owner = nullptr;
  const Class* _class = nullptr;
  std::unique_ptr<Framework::Tasks> _routines;
  std::uint32_t _places[2] = {};  // in the passes of the frame, counted from 1
  bool _isEnabled = true;
  bool _isCreated = false;  // from OnCreated to OnDestroyed
  bool _isActive = false;   // from OnEnabled to OnDisabled
  bool _isStarted = false;
};

}  // namespace Engine
