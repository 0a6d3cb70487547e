#pragma once

#include <vector>

#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/Session/Scenes/CameraSettings.h"

// The component at the top of a state's scene, which switches the scene on and off and hands it the camera:
//
//   class PathSceneRoot : public SceneRoot {
//     ICameraPositionContext* AttachedCameraSystem() const override { return CameraSystem.Get(); }
//     static void DeclareFields(Fields<PathSceneRoot> fields) { SceneRoot::DeclareFields(fields); ... }
//   };
namespace Zendrik::Game {

class DeviceQualitySettingModel;
class ICameraPositionContext;

// The game's one camera.
class IMoveableCameraObject {
 public:
  virtual ~IMoveableCameraObject() = default;
  virtual void SetSettings(const CameraSettings& settings) = 0;
  // Follows this one in place of the one before; null for none.
  virtual void AttachSystem(ICameraPositionContext* system) = 0;
};

// The canvas that all screens lie on.
class IScreenPlane {
 public:
  virtual ~IScreenPlane() = default;
  virtual void SetPlaneDistance(float distance) = 0;
};

// Patterns of light that a scene puts on everything.
class ILightCookies {
 public:
  virtual ~ILightCookies() = default;
  virtual void Init() = 0;
};

// What the application gives to the scene that is shown; each may be absent. A service of the session.
struct SceneStage {
  SceneStage(IMoveableCameraObject* camera, DeviceQualitySettingModel* quality, IScreenPlane* screens)
      : CameraObject(camera), Quality(quality), Screens(screens) {}

  IMoveableCameraObject* CameraObject;
  DeviceQualitySettingModel* Quality;
  IScreenPlane* Screens;
};

class ISceneRoot {
 public:
  virtual ~ISceneRoot() = default;

  // The object that carries it; the root lasts as long as that does.
  virtual Engine::Object& RootObject() const = 0;
  // Null where it has none.
  virtual const Game::CameraSettings* GetCameraSettings() const { return nullptr; }

  virtual void Activate(const SceneStage& stage) = 0;
  virtual void Deactivate() = 0;
  // The session ends, or the scene is about to be loaded anew.
  virtual void Dispose() {}
};

class SceneRoot : public Engine::Component, public ISceneRoot {
 public:
  std::vector<Engine::Ref<Engine::Object>> RootObjects;  // all that is seen of the scene
  Engine::Ref<Game::CameraSettings> CameraSettings;
  Engine::Ref<ILightCookies> CookieSystemMono;

  Engine::Object& RootObject() const override { return Owner(); }
  const Game::CameraSettings* GetCameraSettings() const override { return CameraSettings.Get(); }
  void Activate(const SceneStage& stage) override;
  // The camera stays with this scene's system until another root takes it.
  void Deactivate() override;

  using Self = SceneRoot;
  static constexpr Framework::Members<&Self::RootObjects, &Self::CameraSettings, &Self::CookieSystemMono> DeclareFields;

 protected:
  // What the camera follows in this scene.
  virtual ICameraPositionContext* AttachedCameraSystem() const = 0;
};

}  // namespace Zendrik::Game
