#pragma once

#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/Common/Settings/GameSettings.h"

namespace Zendrik::Game {

// A component of the first scene through which code finds what belongs to the whole run.
class GameManager : public Engine::Component {
 public:
  // Null while there is none.
  static GameManager* Instance() { return _instance.Get(); }

  Engine::Ref<Game::GameSettings> GameSettings;

  void OnCreated() override { _instance = this; }

  static void DeclareFields(Framework::Fields<GameManager> fields);

 private:
  static inline Engine::Ref<GameManager> _instance;
};

}  // namespace Zendrik::Game
