#pragma once

#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Game {

// The base of a component of which there is one for the whole run: struct Music : ComponentSingleton<Music>. The first
// one stays, whatever scene it came with; others destroy themselves.
template <class T>
class ComponentSingleton : public Engine::Component {
 public:
  // Makes one when there is none.
  static T& Instance() {
    Engine::World& world = Engine::World::Current();
    if (!_instance) _instance = world.Find<T>();
    if (!_instance) {
      const std::string name = Framework::FullTypeName(typeid(T));
      Engine::Logger::LogWarning("No instance of " + name + ", a temporary one is created.");
      IsTemporaryInstance = true;
      world.FirstScene().Add("Temp Instance of " + name).template Add<T>();
    }
    _instance->Initialize();
    return *_instance;
  }
  static inline bool IsTemporaryInstance = false;

 protected:
  // Runs once, before the instance is first used.
  virtual void OnInit() {}

 private:
  void OnCreated() final {
    if (!_instance) _instance = static_cast<T*>(this);
    if (_instance != static_cast<T*>(this)) {
      Engine::Logger::LogError("Another instance of " + Framework::FullTypeName(typeid(T)) +
                               " is already exist! Destroying self...");
      return DestroyNow(*this);
    }
    Engine::Scene& lasting = Engine::World::Current().FirstScene();
    if (Owner().Scene() != &lasting) Owner().MoveTo(lasting);
    Initialize();
  }
  void Initialize() {
    if (!std::exchange(_isInitialized, true)) OnInit();
  }

  static inline Engine::Ref<T> _instance;
  bool _isInitialized = false;
};

}  // namespace Zendrik::Game
