#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Lobby/Lobby.h"

namespace Zendrik::Game {

// Sets the pointers of the GameManager when the lobby (the services of the running game) starts, and clears them when
// it ends. Also resets what the game may have left behind in services that survive a reload, such as a locked
// interface.
class GameManagerController final : public ILobbyListener, public IDisposable {
 public:
  GameManagerController(GameManager& manager, ScreenContext& screens, AudioManager& audio, InputService& input)
      : _manager(manager), _screens(screens) {
    GameManager::AudioManager = &audio;
    GameManager::InputService = &input;
  }

  // Gives some services to the GameManager, when the lobby (the services of the running game) starts. The engine builds
  // many objects by itself, from files, and can't pass services to them. These objects ask the GameManager instead.
  Awaiter<> OnLobbyStarting(Engine::Scope& lobby) override {
    GameManager::UserData = &lobby.Resolve<Shared::UserClientData>();
    _manager.ClientData = &lobby.Resolve<ClientData>();
    _manager.QualitySettingModel = &lobby.Resolve<DeviceQualitySettingModel>();
    _manager.UiManager = &_screens.ViewModels();
    _manager.UIViewManager = &_screens.Presenters();
    return Framework::ToAsync();
  }

  // Is called when the lobby (the services of the running game) has ended. Cleans up after it, because the game may
  // load again.
  void OnLobbyDisposed() override {
    // Clean up the services that still exist after a reload. The next game must not begin with old popups or a locked
    // interface.
    _screens.Popups.Dispose();
    UiBlockController::Instance().UnlockUi();
    UIElementReferencesProvider::Clear();
    BackButtonController::BlockBackButton = false;

    // Clear the pointers to services that were destroyed together with the game.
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
