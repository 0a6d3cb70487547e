#pragma once

#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Vectors.h"

namespace Engine {
class Camera;
}

namespace Zendrik::Game {

enum class TypeUI { SceneDefault, SceneUI };

// The game has only one camera, which gets new settings with each scene.
struct CameraSettings : Engine::DataAsset {
  float FieldOfView = 40;
  Engine::Color BackgroundColor{0.6f, 0.85f, 0.96f, 1};
  std::vector<std::string> LayerMaskCamera;  // the layers that the camera draws
  Game::TypeUI TypeUI = Game::TypeUI::SceneDefault;
  float PlaneDistance = 0.5f;  // how far the screens are from the camera

  void ApplyCullingMask(Engine::Camera& camera) const;

  using Self = CameraSettings;
  static constexpr Framework::Members<&Self::FieldOfView, &Self::BackgroundColor, &Self::LayerMaskCamera, &Self::TypeUI,
                                      &Self::PlaneDistance>
      DeclareFields;
};

}  // namespace Zendrik::Game
