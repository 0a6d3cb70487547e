#include "Zendrik.Scripts/Session/Scenes/CameraSettings.h"

#include "Engine/Classes/Class.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Layers.h"
#include "Engine/Rendering/Camera.h"

namespace Zendrik::Game {

const Engine::Register<CameraSettings> classes;

// Each layer has a bit in the mask.
void CameraSettings::ApplyCullingMask(Engine::Camera& camera) const {
  camera.CullingMask.Bits = 0;
  for (const std::string& layer : LayerMaskCamera) camera.CullingMask.Bits |= 1u << Engine::LayerNumber(layer);
}

}  // namespace Zendrik::Game
