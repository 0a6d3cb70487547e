#pragma once

#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Game {

// The base of a component that exists once, and lives as long as the application runs:
//
//   struct Music : ComponentSingleton<Music> {};
//   Music::Instance()
//
// The first Music moves to the first scene, which is never closed. Every further Music destroys itself.
template <class T>
class ComponentSingleton : public Engine::Component {
 public:
  static T& Instance() {
    Engine::World& world = Engine::World::Current();
    if (!_instance) _instance = world.Find<T>();
    if (!_instance) {
      const std::string name = Framework::FullTypeName(typeid(T));
      Engine::Logger::LogWarning("No instance of " + name + ", a temporary one is created.");
      IsTemporaryInstance = true;
      // OnCreated of the new component sets _instance.
      world.FirstScene().Add("Temp Instance of " + name).template Add<T>();
    }
    _instance->Initialize();
    return *_instance;
  }
  static inline bool IsTemporaryInstance = false;

 protected:
  // Called once, before anybody gets the instance.
  virtual void OnInit() {}

 private:
  void OnCreated() final {
    if (!_instance) _instance = static_cast<T*>(this);
    const bool isAnother = _instance != static_cast<T*>(this);
    if (isAnother) {
      Engine::Logger::LogError("Another instance of " + Framework::FullTypeName(typeid(T)) +
                               " is already exist! Destroying self...");
      return DestroyNow(*this);
    }

    // The component has to outlive its scene, and the first scene is never closed.
    Engine::Scene& lasting = Engine::World::Current().FirstScene();
    if (Owner().Scene() != &lasting) Owner().MoveTo(lasting);
    Initialize();
  }
  void Initialize() {
    if (_isInitialized) return;
    _isInitialized = true;  // before OnInit, which may call Instance
    OnInit();
  }

  static inline Engine::Ref<T> _instance;
  bool _isInitialized = false;
};

}  // namespace Zendrik::Game
