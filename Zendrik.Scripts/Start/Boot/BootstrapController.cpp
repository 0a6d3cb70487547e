#include "AssetManagement/LoadModel.h"
#include "Engine/Application/Screen.h"
#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Lobby/Lobby.h"
#include "Zendrik.Scripts/Session/Scopes/GamePauseStateProvider.h"
#include "Zendrik.Scripts/Session/Scopes/Installer.h"
#include "Zendrik.Scripts/Start/Loading/LoadingScreenViewModel.h"

namespace Zendrik::Game {

// A reload destroys all services except those that exist as long as the application runs.
class BootstrapController final : public IStartable, public ILobbyReloadController {
 public:
  BootstrapController(Engine::Scope& root, LobbyLifetimeScopeService& lobby, LoadingScreenViewModel& loadingScreen,
                      const StartOptionsContainer& startOptions, GamePauseStateProvider& pause)
      : _root(root), _lobby(lobby), _loadingScreen(loadingScreen), _startOptions(startOptions), _pause(pause) {}

  void Start() override {
    Engine::Screen::MaySleep = false;  // until LoadGameSettingsStep knows what the player wants
    StaticOptions::SetOptions(_startOptions);
    RestoreLanguage();
    StartLoad();
  }

  // This can be called at any time, also while the game is still loading.
  void Reload() override {
    if (_loadingScope) _loadingScope->Dispose();  // ends the start steps if they are still running
    if (_isReloaded) return;                      // another reload has begun, and will load the game
    _isReloaded = true;
    Framework::Forget(ReloadAsync());
  }

 private:
  // The LoadController, one of these services, runs the start steps.
  void StartLoad() { _loadingScope = _root.CreateChild("Load", Install<LoadInstaller>); }

  // The lobby contains almost all services of the game.
  Awaiter<> ReloadAsync() {
    _loadingScreen.SetDefault();
    _loadingScreen.Show();

    {
      // One of the lobby's services may have asked for the reload, and is still at work in this frame. Until its end,
      // the game is paused, because the player would never see what it gives them now.
      const GamePauseStateProvider::Pause pause = _pause.Hold(PauseState::Unscaled);
      co_await Engine::AfterLateUpdate();
    }
    _lobby.Close();

    // In the next frame, the services have been destroyed, and have released their assets.
    co_await Engine::NextFrame();
    _isReloaded = false;  // this reload is over, so Reload can be called again
    StartLoad();
  }

  Engine::Scope& _root;
  LobbyLifetimeScopeService& _lobby;
  LoadingScreenViewModel& _loadingScreen;
  const StartOptionsContainer& _startOptions;
  GamePauseStateProvider& _pause;
  Engine::Ref<Engine::Scope> _loadingScope;
  bool _isReloaded = false;  // true from when a reload begins until the start steps run again
};

// The LoadModelController loads the content that other code asks for.
class LoadModelControllerWrapper final : public IStartable, public IDisposable {
 public:
  explicit LoadModelControllerWrapper(AssetManagement::LoadModelController& controller) : _controller(controller) {}

  void Start() override { _controller.Activate(); }
  void Dispose() override { _controller.Deactivate(); }

 private:
  AssetManagement::LoadModelController& _controller;
};

const Services<BootstrapController, LoadModelControllerWrapper, AssetManagement::LoadModel,
               AssetManagement::LoadModelController, PlayerPrefsWrapper>
    services;

}  // namespace Zendrik::Game
