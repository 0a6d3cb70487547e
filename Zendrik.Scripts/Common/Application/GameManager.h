#pragma once

#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/Common/Settings/GameSettings.h"

namespace Zendrik::Shared {
class UserClientData;
}

namespace Zendrik::Game {

// A component of the first scene through which code finds what belongs to the whole run.
class GameManager : public Engine::Component {
 public:
  // Null while there is none.
  static GameManager* Instance() { return _instance.Get(); }

  // Null while no player is loaded.
  static inline Shared::UserClientData* UserData = nullptr;

  Engine::Ref<Game::GameSettings> GameSettings;

  void OnCreated() override { _instance = this; }

  static void DeclareFields(Framework::Fields<GameManager> fields);

 private:
  static inline Engine::Ref<GameManager> _instance;
};

}  // namespace Zendrik::Game
