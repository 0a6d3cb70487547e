// The start steps that prepare the device, its settings and its files.

#include "AssetManagement/AssetManager.h"
#include "Engine/Application/Application.h"
#include "Engine/Application/Device.h"
#include "Engine/Application/Screen.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Network/SignIn/TokenStorage.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Diagnostics/RenderingDebugger.h"
#include "Zendrik.Scripts/Common/Saves/ClientSaveData.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Features/Base/Scene/LastBuildBuilderData.h"
#include "Zendrik.Scripts/Features/Friends/Timeline/TimelineMails.h"
#include "Zendrik.Scripts/Features/Quests/QuestsSaveData.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"
#include "Zendrik.Scripts/Interface/Screens/UILayerStackManager.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Lobby/LoadContext.h"
#include "Zendrik.Scripts/Session/Lobby/StartStep.h"

namespace Zendrik::Game {

// The id is stored at the first start and then stays the same. Players of older versions have one that Engine::DeviceId
// doesn't know.
class GetDeviceIdStep final : public AsyncStartStep {
 public:
  explicit GetDeviceIdStep(AppClientInfo& info) : _info(info) {}

  Awaiter<> Execute(LoadContext&, CancellationToken) override {
    // The stored id may be damaged.
    const std::string deviceIdKey = "device_id";
    const auto stored = co_await _keyStore.Get(deviceIdKey);
    const bool isStored = stored.IsRight() && stored.AsRight() && Engine::IsDeviceId(*stored.AsRight());
    if (isStored) {
      _info.DeviceId = *stored.AsRight();
    } else {
      _info.DeviceId = Engine::DeviceId(Engine::Application::Current().Data());
      co_await _keyStore.Put(deviceIdKey, _info.DeviceId);
    }

    // This replaces the id from the application's start options.
    StaticOptions::CustomConnectionUserId = _info.DeviceId;
  }

 private:
  AppClientInfo& _info;
  Network::FileSystemStorage _keyStore{Engine::Application::Current().Data()};
};

// In the GameManager, components can find the list of screens that react to the back key.
class InitializeUIStep final : public SyncStartStep {
 public:
  InitializeUIStep(GameManager& manager, IBackButtonRegister& backButton)
      : _manager(manager), _backButton(backButton) {}

  void Execute(LoadContext&) override { _manager.BackButtonRegister = &_backButton; }

 private:
  GameManager& _manager;
  IBackButtonRegister& _backButton;
};

// Lets the camera of the first scene draw the interface.
class InitializeCameraStep final : public SyncStartStep {
 public:
  InitializeCameraStep(UILayerStackManager& layers, Engine::Camera& camera) : _layers(layers), _camera(camera) {}

  void Execute(LoadContext&) override {
    _layers.BaseCanvas->WorldCamera = _camera;
    _layers.ChangeOverlayMode(Engine::RenderMode::ScreenSpaceCamera);
  }

 private:
  UILayerStackManager& _layers;
  Engine::Camera& _camera;
};

class DeviceQualitySettingStep final : public AsyncStartStep {
 public:
  // The DeviceQualitySettingModel chooses the profile for this device, and applies it.
  Awaiter<> Execute(LoadContext& context, CancellationToken) override {
    const auto* const profiles =
        dynamic_cast<DeviceQualityProfiles*>(Engine::Assets::Current().LoadForGood("device_quality_profiles"));
    if (!profiles) throw Framework::KeyNotFoundError("There are no \"device_quality_profiles\".");
    context.QualitySettingModel = std::make_unique<DeviceQualitySettingModel>(*profiles);
    co_return;
  }
};

class LoadGameSettingsStep final : public SyncStartStep {
 public:
  LoadGameSettingsStep(GameSettings& settings, RenderingDebugger& debugger)
      : _settings(settings), _debugger(debugger) {}

  void Execute(LoadContext& context) override {
    constexpr int neverSleep = -1;
    _settings.LoadModel(context.QualitySettingModel->CurrentProfile().Vibration);
    Engine::Screen::MaySleep = _settings.Settings.SleepTimeout != neverSleep;
    _debugger.SetShown(StaticOptions::RenderingDebuggerEnabled);
  }

 private:
  GameSettings& _settings;
  RenderingDebugger& _debugger;
};

class AddressableContentInitializeStep final : public AsyncStartStep {
 public:
  Awaiter<> Execute(LoadContext&, CancellationToken) override { return AssetManagement::AssetManager::Init(); }
};

class LoadAudioStep final : public AsyncStartStep {
 public:
  LoadAudioStep(const GameSettings& settings, AudioManager& audio, AudioCore::AudioContainer& container)
      : _settings(settings.Settings.Audio), _audio(audio), _container(container) {}

  Awaiter<> Execute(LoadContext&, CancellationToken) override {
    const float soundPercent = _settings.IsMuteSound ? 0 : _settings.SoundVolume * 100;
    const float musicPercent = _settings.IsMuteMusic ? 0 : _settings.MusicVolume * 100;
    return _audio.Init(soundPercent, musicPercent, _container);
  }

 private:
  const AudioSettings& _settings;
  AudioManager& _audio;
  AudioCore::AudioContainer& _container;
};

class SetTimeCreatingStep final : public SyncStartStep {
 public:
  // If a developer has chosen to play offline, the game's clock only moves when it is set.
  void Execute(LoadContext& context) override {
    if (StaticOptions::IsOffline) {
      context.RealNow = std::make_unique<Framework::SetNow>();
    } else {
      context.RealNow = std::make_unique<DeviceNow>();
    }
  }
};

// Does nothing: the renderer already compiles its few shaders when it is created.
class PrewarmingShaders final : public AsyncStartStep {
 public:
  Awaiter<> Execute(LoadContext&, CancellationToken) override { return Framework::ToAsync(); }
};

class PreloadStep final : public SyncStartStep {
 public:
  PreloadStep(QuestsSaveData& quests, LastBuildBuilderData& lastBuild, SavedUnreadMailboxData& unreadMail)
      : _saves{&quests, &lastBuild, &unreadMail} {}

  void Execute(LoadContext&) override {
    for (AnyClientSaveData* save : _saves) save->Load();
  }

 private:
  AnyClientSaveData* const _saves[3];
};

const Services<GetDeviceIdStep, InitializeUIStep, InitializeCameraStep, DeviceQualitySettingStep, LoadGameSettingsStep,
               AddressableContentInitializeStep, LoadAudioStep, SetTimeCreatingStep, PrewarmingShaders, PreloadStep>
    services;

}  // namespace Zendrik::Game
