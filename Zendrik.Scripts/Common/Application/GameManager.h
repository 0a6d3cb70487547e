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

// A component of the first scene through which those who can't be handed services, such as components, find them.
class GameManager : public Engine::Component {
 public:
  // Null while there is none.
  static GameManager* Instance() { return _instance.Get(); }

  // For the whole run.
  static inline Game::AudioManager* AudioManager = nullptr;
  static inline Game::InputService* InputService = nullptr;
  Engine::Ref<Game::GameSettings> GameSettings;

  // Null while there is no lobby, and the last while there is no session.
  static inline Shared::UserClientData* UserData = nullptr;
  Game::ClientData* ClientData = nullptr;
  DeviceQualitySettingModel* QualitySettingModel = nullptr;
  BackButtonStackResolver* BackButtonRegister = nullptr;
  UIViewModelService* UiManager = nullptr;
  UIPresenterService* UIViewManager = nullptr;
  Game::ZendrikStateMachine* ZendrikStateMachine = nullptr;

  // In every frame, whatever the pause.
  Engine::Signal<> OnUpdate, OnLateUpdate;

  void OnCreated() override;
  void Update() override { OnUpdate.Raise(); }
  void LateUpdate() override { OnLateUpdate.Raise(); }

  static void DeclareFields(Framework::Fields<GameManager> fields);

 private:
  static inline Engine::Ref<GameManager> _instance;
};

}  // namespace Zendrik::Game
