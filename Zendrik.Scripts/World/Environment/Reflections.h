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

// Draws what is mirrored in flat, shining ground. In each frame, the scene is drawn a second time, upside down, into a
// texture, which materials with a mirror's shader show. This needs a high quality setting.
class RealtimeReflectionsRendererMono : public Engine::Component {
 public:
  Engine::LayerMask ReflectLayers;
  float ClipPlaneOffset = 0;  // the height of the mirror in the world

  // Must be called once.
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
