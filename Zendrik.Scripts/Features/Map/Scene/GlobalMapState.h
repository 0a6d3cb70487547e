/*
 * Opens the map's scene and lets the board ask about its locations without touching the scene
 * itself. The loader hands its services on to the markers and the root, and delivers a root that
 * is still hidden. The provider answers from this root, and has to cope with there being none.
 */
#pragma once

#include "Zendrik.Scripts/Features/Board/Locations/IWayOverGlobalMap.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapSceneRoot.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/States/SceneState.h"

// The map's scene is loaded when the session starts, and stays loaded.
namespace Zendrik::Game {

class AudioManager;

class GlobalMapLoader : public IStateSceneLoader<GlobalMapSceneRoot> {
 public:
  GlobalMapLoader(SceneManager& scenes, InputService& input, CameraObject& camera, DeviceQualitySettingModel& quality,
                  AudioManager& audio, Shared::IUser& user, TopPanelUIPresenter& topPanel)
      : _scenes(scenes),
        _input(input),
        _camera(camera),
        _quality(quality),
        _audio(audio),
        _user(user),
        _topPanel(topPanel) {}

  // Returns null if `token` has been cancelled by the time the scene is open. The scene is closed
  // again first.
  Awaiter<GlobalMapSceneRoot*> Load(CancellationToken token, LoadProgress progress) override;
  Awaiter<> Unload() override;

 private:
  SceneManager& _scenes;
  InputService& _input;
  CameraObject& _camera;
  DeviceQualitySettingModel& _quality;
  AudioManager& _audio;
  Shared::IUser& _user;
  TopPanelUIPresenter& _topPanel;
};

struct GlobalMapSceneProvider : SceneProvider<GlobalMapLoader, GlobalMapSceneRoot>, IWayOverGlobalMap {
  explicit GlobalMapSceneProvider(GlobalMapLoader& loader) : SceneProvider(loader) {}

  // Returns 0 while there is no root.
  int LandingPinCount() const override;
  // Does nothing without a root.
  void RequestLandingCutscene() override;
};

}  // namespace Zendrik::Game
