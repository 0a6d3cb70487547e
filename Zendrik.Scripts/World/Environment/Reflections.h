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
// texture of half the screen's size, and materials with a mirror's shader show this texture. Mirroring needs a high
// quality setting. With a lower one, nothing is mirrored.
class RealtimeReflectionsRendererMono : public Engine::Component {
 public:
  Engine::LayerMask ReflectLayers;  // the layers of objects that are mirrored
  float ClipPlaneOffset = 0;        // the height of the mirror in the world

  // Begins to draw the mirrored scene for the main camera, whenever this component is active. Must be called once.
  void Init(const DeviceQualitySettingModel& quality);

  void OnDisabled() override { _texture.reset(); }
  static void DeclareFields(Framework::Fields<RealtimeReflectionsRendererMono> fields);

 private:
  using Profile = const DeviceQualityProfile*;
  void OnQualityLevelChanged(const Profile&, const Profile&) { _texture.reset(); }
  void OnBeginCameraRendering(Engine::Camera& view);
  void Prepare(const Engine::Camera& view);

  // The player's camera, and the camera that draws the mirrored scene.
  Engine::Ref<Engine::Camera> _viewCamera, _reflectionCamera;
  std::unique_ptr<Engine::RenderTexture> _texture;
  Framework::Subscription _rendering, _profileChanged;
};

}  // namespace Zendrik::Game
