#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Lobby/Lobby.h"

namespace Zendrik::Game {

class GameManagerController final : public ILobbyListener, public IDisposable {
 public:
  GameManagerController(GameManager& manager, ScreenContext& screens, AudioManager& audio, InputService& input)
      : _manager(manager), _screens(screens) {
    GameManager::AudioManager = &audio;
    GameManager::InputService = &input;
  }

  // Objects that the engine builds from files can't get services passed, so they ask the GameManager.
  Awaiter<> OnLobbyStarting(Engine::Scope& lobby) override {
    GameManager::UserData = &lobby.Resolve<Shared::UserClientData>();
    _manager.ClientData = &lobby.Resolve<ClientData>();
    _manager.QualitySettingModel = &lobby.Resolve<DeviceQualitySettingModel>();
    _manager.UiManager = &_screens.ViewModels();
    _manager.UIViewManager = &_screens.Presenters();
    return Framework::ToAsync();
  }

  void OnLobbyDisposed() override {
    // These services still exist after a reload. The next game must not begin with old popups or a locked interface.
    _screens.Popups.Dispose();
    UiBlockController::Instance().UnlockUi();
    UIElementReferencesProvider::Clear();
    BackButtonController::BlockBackButton = false;

    // Most of these services were destroyed together with the game.
    GameManager::UserData = nullptr;
    _manager.ClientData = nullptr;
    _manager.QualitySettingModel = nullptr;
    _manager.BackButtonRegister = nullptr;
    _manager.UiManager = nullptr;
    _manager.UIViewManager = nullptr;
    _manager.ZendrikStateMachine = nullptr;
    _manager.StopAllRoutines();
  }

  void Dispose() override {
    GameManager::AudioManager = nullptr;
    GameManager::InputService = nullptr;
  }

 private:
  GameManager& _manager;
  ScreenContext& _screens;
};

const Services<GameManagerController> services;

}  // namespace Zendrik::Game
