#pragma once

#include <memory>

#include "Engine/Objects/Component.h"
#include "Engine/Objects/Layers.h"
#include "Engine/Rendering/RenderTexture.h"
#include "Orvane.Framework/Events/Event.h"

namespace Engine {
class Camera;
}

namespace Zendrik::Game {

struct DeviceQualityProfile;
class DeviceQualitySettingModel;

// On high quality, draws the scene once more as the ground's plane mirrors it, at half the size of the screen, for the
// materials whose shader is a mirror.
class RealtimeReflectionsRendererMono : public Engine::Component {
 public:
  Engine::LayerMask ReflectLayers;
  float ClipPlaneOffset = 0;  // the height of the mirror

  // For the main camera, while this is active.
  void Init(const DeviceQualitySettingModel& quality);

  void OnDisabled() override { _texture.reset(); }
  static void DeclareFields(Framework::Fields<RealtimeReflectionsRendererMono> fields);

 private:
  using Profile = const DeviceQualityProfile*;
  void OnQualityLevelChanged(const Profile&, const Profile&) { _texture.reset(); }
  void OnBeginCameraRendering(Engine::Camera& view);
  void Prepare(const Engine::Camera& view);

  Engine::Ref<Engine::Camera> _viewCamera, _reflectionCamera;
  std::unique_ptr<Engine::RenderTexture> _texture;
  Framework::Subscription _rendering, _profileChanged;
};

}  // namespace Zendrik::Game
