#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"

#include "Engine/Objects/Object.h"
#include "Engine/Scopes/ServiceClass.h"

namespace Zendrik::Game {

const Engine::Services<SceneStage> services;

void SceneRoot::Activate(const SceneStage& stage) {
  if (CookieSystemMono) CookieSystemMono->Init();  // shadows on the whole scene, such as those of leaves
  for (const auto& object : RootObjects) object->SetActive(true);
  // The screens are drawn on a plane in front of the camera, and its distance depends on the scene.
  if (stage.Screens) stage.Screens->SetPlaneDistance(CameraSettings->PlaneDistance);

  // The scene's own system moves the camera from now on.
  if (stage.CameraObject) {
    stage.CameraObject->SetSettings(*CameraSettings);
    stage.CameraObject->AttachSystem(AttachedCameraSystem());
  }
}

void SceneRoot::Deactivate() {
  for (const auto& object : RootObjects) {
    if (object) object->SetActive(false);  // an object may already have been destroyed
  }
}

}  // namespace Zendrik::Game
