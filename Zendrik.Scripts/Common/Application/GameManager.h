#pragma once

#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/Common/Settings/GameSettings.h"

namespace Zendrik::Shared {
class UserClientData;
}

namespace Zendrik::Game {

class AudioManager;
class BackButtonStackResolver;
struct ClientData;
class DeviceQualitySettingModel;
class InputService;
class UIPresenterService;
class UIViewModelService;
class ZendrikStateMachine;

// Gives services to code that can't get them from a scope, such as components.
class GameManager : public Engine::Component {
 public:
  // Returns null before the first scene is open.
  static GameManager* Instance() { return _instance.Get(); }

  // Sound and input exist as long as the application runs.
  static inline Game::AudioManager* AudioManager = nullptr;
  static inline Game::InputService* InputService = nullptr;
  Engine::Ref<Game::GameSettings> GameSettings;

  // The next services are null before a game is loaded, and while it reloads.
  static inline Shared::UserClientData* UserData = nullptr;
  Game::ClientData* ClientData = nullptr;
  DeviceQualitySettingModel* QualitySettingModel = nullptr;
  BackButtonStackResolver* BackButtonRegister = nullptr;
  UIViewModelService* UiManager = nullptr;
  UIPresenterService* UIViewManager = nullptr;
  Game::ZendrikStateMachine* ZendrikStateMachine = nullptr;

  Engine::Signal<> OnUpdate, OnLateUpdate;

  void OnCreated() override;
  void Update() override { OnUpdate.Raise(); }
  void LateUpdate() override { OnLateUpdate.Raise(); }

  static void DeclareFields(Framework::Fields<GameManager> fields);

 private:
  static inline Engine::Ref<GameManager> _instance;
};

}  // namespace Zendrik::Game
