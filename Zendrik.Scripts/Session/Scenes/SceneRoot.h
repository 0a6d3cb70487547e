#pragma once

#include <vector>

#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/Session/Scenes/CameraSettings.h"

// The root is the component at the top of a game state's scene. It shows and hides the scene's objects, and tells the
// camera what to follow:
//
//   class PathSceneRoot : public SceneRoot {
//     ICameraPositionContext* AttachedCameraSystem() const override { return CameraSystem.Get(); }
//     static void DeclareFields(Fields<PathSceneRoot> fields) { SceneRoot::DeclareFields(fields); ... }
//   };
namespace Zendrik::Game {

class DeviceQualitySettingModel;
class ICameraPositionContext;

// There is only one camera, which all scenes share.
class IMoveableCameraObject {
 public:
  virtual ~IMoveableCameraObject() = default;
  virtual void SetSettings(const CameraSettings& settings) = 0;
  // With null, nothing moves the camera.
  virtual void AttachSystem(ICameraPositionContext* system) = 0;
};

// The plane in front of the camera on which all screens are drawn.
class IScreenPlane {
 public:
  virtual ~IScreenPlane() = default;
  virtual void SetPlaneDistance(float distance) = 0;
};

// Light cookies are pictures that darken parts of the light, so that it looks as if it fell through leaves.
class ILightCookies {
 public:
  virtual ~ILightCookies() = default;
  virtual void Init() = 0;
};

// Each of the members can be null.
struct SceneStage {
  SceneStage(IMoveableCameraObject* camera, DeviceQualitySettingModel* quality, IScreenPlane* screens)
      : CameraObject(camera), Quality(quality), Screens(screens) {}

  IMoveableCameraObject* CameraObject;
  DeviceQualitySettingModel* Quality;
  IScreenPlane* Screens;
};

// The component at the top of most scenes implements this interface.
class ISceneRoot {
 public:
  virtual ~ISceneRoot() = default;

  virtual Engine::Object& RootObject() const = 0;
  // Null if the scene has no camera settings of its own.
  virtual const Game::CameraSettings* GetCameraSettings() const { return nullptr; }

  // Shows the scene and gives it the camera.
  virtual void Activate(const SceneStage& stage) = 0;
  // Hides the scene.
  virtual void Deactivate() = 0;
  // Called when the session ends, or before the scene is loaded again.
  virtual void Dispose() {}
};

class SceneRoot : public Engine::Component, public ISceneRoot {
 public:
  std::vector<Engine::Ref<Engine::Object>> RootObjects;  // everything in the scene that can be seen
  Engine::Ref<Game::CameraSettings> CameraSettings;
  Engine::Ref<ILightCookies> CookieSystemMono;

  Engine::Object& RootObject() const override { return Owner(); }
  const Game::CameraSettings* GetCameraSettings() const override { return CameraSettings.Get(); }
  void Activate(const SceneStage& stage) override;
  // The camera still follows the scene until another one is shown.
  void Deactivate() override;

  using Self = SceneRoot;
  static constexpr Framework::Members<&Self::RootObjects, &Self::CameraSettings, &Self::CookieSystemMono> DeclareFields;

 protected:
  virtual ICameraPositionContext* AttachedCameraSystem() const = 0;
};

}  // namespace Zendrik::Game
